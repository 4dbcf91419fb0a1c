import {useSelector} from 'react-redux';
import {TimeText} from '@/components/text/time_text';
import {Preferences} from '@/model/settings/preferences';
import {getBool} from '@/store/selectors/settings/preferences';
import {getCurrentUserTimezone} from '@/store/selectors/settings/timezone';
import type {GlobalState} from '@/store/state';

const usesMilitaryTime = (state: GlobalState): boolean =>
    getBool(state, Preferences.CATEGORY_DISPLAY_SETTINGS, 'use_military_time');

/** A time of day, on the clock and in the zone that the user reads times in. */
export const PostTime = ({value}: {value: number}) => (
    <TimeText
        value={value}
        isMilitaryTime={useSelector(usesMilitaryTime)}
        timezone={useSelector(getCurrentUserTimezone)}
    />
);
