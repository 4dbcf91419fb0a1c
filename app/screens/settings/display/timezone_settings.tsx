/*
 * Switches between the device's time zone and a fixed one, and saves each choice as a whole set of
 * three values. The stored zone passes through `useOptimisticValue`, and both the switch and the
 * row for the fixed zone are drawn from its result. That row opens `SelectTimezone`, which reports
 * back through `setManual`, so both controls end in the same `choose`.
 */
import {getSupportedTimezones, saveTimezone} from '@/actions/users/timezones';
import {tell} from '@/alerts/alerts';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {Row} from '@/components/kit/rows/row';
import {SwitchRow} from '@/components/kit/rows/switch_row';
import {useBackgroundLoad} from '@/hooks/use_load';
import {useOptimisticValue} from '@/hooks/use_optimistic_value';
import {useText} from '@/i18n/use_text';
import {getDeviceTimezone, getTimezoneRegion} from '@/model/users/timezone';
import {goToScreen} from '@/navigation/helpers';
import {useDispatch, useSelector} from '@/store/react';
import {getSupportedTimezones as getTimezones} from '@/store/selectors/config';
import {getCurrentUserId} from '@/store/selectors/current';
import {getUserTimezone} from '@/store/selectors/settings/timezone';

/** Selects the time zone of the user: the device's, or a fixed one. */
export function TimezoneSettings() {
    const text = useText();
    const dispatch = useDispatch();
    const stored = useSelector(state => getUserTimezone(state, getCurrentUserId(state)));
    const hasZones = useSelector(state => getTimezones(state).length > 0);
    // Requests the zones only while the store has none. They aren't shown here, but
    // `SelectTimezone` reads them from the same selector.
    useBackgroundLoad(hasZones ? undefined : {key: 'time zones', run: getSupportedTimezones()});

    // Switching off with no fixed zone gives false and an empty `manualTimezone`, so nothing is
    // dispatched. Selecting Europe/Paris after that sends "false", an empty automatic zone and
    // "Europe/Paris". The automatic choice is saved even without a fixed zone. The flag is turned
    // into a string for the action.
    const [zone, choose] = useOptimisticValue(
        stored,
        ({useAutomaticTimezone, automaticTimezone, manualTimezone}) =>
            // Until a fixed zone is selected, there is nothing to save. The pending promise keeps the switch off.
            useAutomaticTimezone || manualTimezone
                ? dispatch(
                      saveTimezone({
                          useAutomaticTimezone: String(useAutomaticTimezone),
                          automaticTimezone,
                          manualTimezone,
                      }),
                  )
                : new Promise(() => undefined),
        error => tell({title: 'mobile.advanced_settings.timezone', text: 'mobile.failed_network_action.title', error}),
    );
    const {useAutomaticTimezone: isAutomatic, manualTimezone} = zone;

    // Used by the switch and by the zone list. The automatic zone is cleared, while switching to
    // automatic passes `manualTimezone` along unchanged. This way the fixed zone selected earlier
    // returns when the switch goes off again.
    const setManual = (chosen: string) =>
        choose({useAutomaticTimezone: false, automaticTimezone: '', manualTimezone: chosen});
    return (
        <main className="page" data-testid="timezone_settings.screen">
            <SwitchRow
                title={text('mobile.timezone_settings.automatically')}
                description={isAutomatic && getTimezoneRegion(getDeviceTimezone())}
                checked={isAutomatic}
                onChange={isOn =>
                    isOn
                        ? choose({useAutomaticTimezone: true, automaticTimezone: getDeviceTimezone(), manualTimezone})
                        : setManual(manualTimezone)
                }
                testID="timezone_settings.automatic"
            />
            {!isAutomatic && (
                <Row
                    title={text('mobile.timezone_settings.manual')}
                    description={getTimezoneRegion(manualTimezone)}
                    trailing={<OrvicIcon name="chevron-right" />}
                    onPress={() =>
                        goToScreen(
                            'SelectTimezone',
                            {id: 'mobile.timezone_settings.select'},
                            {
                                selectedTimezone: manualTimezone,
                                onBack: setManual,
                            },
                        )
                    }
                    testID="timezone_settings.manual"
                />
            )}
        </main>
    );
}
