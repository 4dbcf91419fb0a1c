import type {GlyphName} from '@/components/icons/icon_glyphs';
import {Row} from '@/components/kit/rows/row';
import {useSinglePress} from '@/hooks/use_single_press';

export interface SettingsRow {
    label: string;
    icon?: GlyphName;
    tone?: 'accent' | 'danger';
    isShown?: boolean;
    onPress: () => void;
    testID?: string;
}

/** Rows that open screens or links. A double press, or a press on two rows, opens only one. */
export function SettingsRows({rows}: {rows: readonly SettingsRow[]}) {
    const press = useSinglePress();
    return (
        <div className="group">
            {rows
                .filter(({isShown = true}) => isShown)
                .map(({label, icon, tone, onPress, testID}) => (
                    <Row
                        key={label}
                        icon={icon}
                        tone={tone}
                        title={label}
                        onPress={() => press(onPress)}
                        testID={testID}
                    />
                ))}
        </div>
    );
}
