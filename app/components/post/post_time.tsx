import {TimeText} from '@/components/text/time_text';
import {useSelector} from '@/store/react';
import {usesMilitaryTime} from '@/store/selectors/settings/preferences';
import {getCurrentUserTimezone} from '@/store/selectors/settings/timezone';

/** The time of day in the user's time zone and clock format. */
export const PostTime = ({value}: {value: number}) => (
    <TimeText
        value={value}
        isMilitaryTime={useSelector(usesMilitaryTime)}
        timezone={useSelector(getCurrentUserTimezone)}
    />
);
