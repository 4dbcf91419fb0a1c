/*
 * Builds the menu of display settings from rows that open other screens and one choice that is
 * made in place. The sidebar, theme and time zone rows each depend on a selector, so a change in
 * the store adds or removes them while the screen is open. The clock row is shown in every case
 * and takes its texts, options, value and save function from `useClockSetting`.
 */
import {ChoiceRow} from '@/components/kit/rows/choice_row';
import {Row} from '@/components/kit/rows/row';
import {useText} from '@/i18n/use_text';
import {goToScreen} from '@/navigation/helpers';
import {useSelector} from '@/store/react';
import {isTablet} from '@/store/selectors/device';
import {getAllowedThemes, isThemeSwitchingEnabled} from '@/store/selectors/settings/theme';
import {isTimezoneEnabled} from '@/store/selectors/settings/timezone';
import type {GlobalState} from '@/store/state';
import {useClockSetting} from './use_clock_setting';

/**
 * A single allowed theme leaves nothing to choose, so the row needs at least two: with switching
 * enabled, one theme gives false and two give true. The list isn't read while switching is
 * disabled.
 */
const canChooseTheme = (state: GlobalState) => isThemeSwitchingEnabled(state) && getAllowedThemes(state).length > 1;

const goToSidebarSettings = () => goToScreen('SidebarSettings', {id: 'mobile.display_settings.sidebar'});

const goToThemeSettings = () => goToScreen('ThemeSettings', {id: 'mobile.display_settings.theme'});

const goToTimezoneSettings = () => goToScreen('TimezoneSettings', {id: 'mobile.advanced_settings.timezone'});

/**
 * The clock setting, and rows that open those for the theme and the time zone, if the server lets the user choose them,
 * and on tablets for the sidebar.
 */
export function DisplaySettings() {
    const text = useText();
    const hasSidebar = useSelector(isTablet);
    const hasThemes = useSelector(canChooseTheme);
    const hasTimezones = useSelector(isTimezoneEnabled);
    // The whole object is spread into `ChoiceRow`, so its keys must match the props of that
    // component. The test ids come after the spread and would win over keys of the same name.
    const clock = useClockSetting();
    return (
        <main className="page" data-testid="display_settings.screen">
            <div className="group">
                {hasSidebar && (
                    <Row
                        icon="dock-left"
                        title={text('mobile.display_settings.sidebar')}
                        onPress={goToSidebarSettings}
                        testID="display_settings.sidebar.action"
                    />
                )}
                {hasThemes && (
                    <Row
                        icon="palette-outline"
                        title={text('mobile.display_settings.theme')}
                        onPress={goToThemeSettings}
                        testID="display_settings.theme.action"
                    />
                )}
                <ChoiceRow
                    icon="clock-outline"
                    {...clock}
                    testID="display_settings.clock_display"
                    dialogTestID="clock_display_settings.clock"
                />
                {hasTimezones && (
                    <Row
                        icon="globe"
                        title={text('mobile.advanced_settings.timezone')}
                        onPress={goToTimezoneSettings}
                        testID="display_settings.timezone.action"
                    />
                )}
            </div>
        </main>
    );
}
