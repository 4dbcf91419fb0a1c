import {Choices} from '@/components/kit/rows/choice_row';
import {useClockSetting} from './use_clock_setting';

/**
 * Sets whether times are shown with a 12-hour or a 24-hour clock. Each choice is saved at once. Nothing opens this
 * screen: `DisplaySettings` has a dialog for the setting.
 */
export function ClockDisplaySettings() {
    const {onSave, ...setting} = useClockSetting();
    return (
        <main className="page" data-testid="clock_display_settings.screen">
            <Choices {...setting} onSelect={onSave} />
        </main>
    );
}
