/*
 * Joins the stored clock preference, its translated texts and its save action in one object that
 * can be spread into a choice component. The value is the string "true" or "false" all the way
 * from the preference to the options and back, so no conversion to a boolean takes place.
 */
import {saveSetting} from '@/actions/users/preferences';
import {useText} from '@/i18n/use_text';
import {Preferences} from '@/model/settings/preferences';
import {useDispatch, useSelector} from '@/store/react';
import {get} from '@/store/selectors/settings/preferences';
import type {GlobalState} from '@/store/state';

const {CATEGORY_DISPLAY_SETTINGS, USE_MILITARY_TIME} = Preferences;

/**
 * A missing or empty preference counts as "false", so the 12-hour option is selected for a user
 * who never chose.
 */
const getClock = (state: GlobalState) => get(state, CATEGORY_DISPLAY_SETTINGS, USE_MILITARY_TIME) || 'false';

const saveClockDisplayPreference = (value: string) =>
    saveSetting(CATEGORY_DISPLAY_SETTINGS, USE_MILITARY_TIME, value, 'mobile.advanced_settings.clockDisplay');

/** Returns the choice between a 12-hour and a 24-hour clock with its texts, the current value, and how to save another. */
export function useClockSetting() {
    const text = useText();
    const dispatch = useDispatch();
    return {
        title: text('mobile.advanced_settings.clockDisplay'),
        help: text('user.settings.display.preferTime'),
        value: useSelector(getClock),
        options: [
            {
                value: 'false',
                label: text('user.settings.display.normalClock'),
                testID: 'clock_display_settings.normal_clock.action',
            },
            {
                value: 'true',
                label: text('user.settings.display.militaryClock'),
                testID: 'clock_display_settings.military_clock.action',
            },
        ],
        // Returns the result of the dispatch, so the caller can wait for it.
        onSave: (value: string) => dispatch(saveClockDisplayPreference(value)),
    };
}
