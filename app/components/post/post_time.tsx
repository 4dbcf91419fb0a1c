import {TimeText} from '@/components/text/time_text';
import {useSelector} from '@/store/react';
import {usesMilitaryTime} from '@/store/selectors/settings/preferences';
import {getCurrentUserTimezone} from '@/store/selectors/settings/timezone';

/** A time of day, on the clock and in the zone that the user reads times in. */
export const PostTime = ({value}: {value: number}) => (
    <TimeText
        value={value}
        isMilitaryTime={useSelector(usesMilitaryTime)}
        timezone={useSelector(getCurrentUserTimezone)}
    />
);
