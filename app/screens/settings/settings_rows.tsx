/*
 * Draws a group of rows from plain data, leaving out those whose `isShown` is false.
 */
import type {GlyphName} from '@/components/icons/icon_glyphs';
import {Row} from '@/components/kit/rows/row';

export interface SettingsRow {
    /**
     * Also the React key of the row, so two rows in one list need different labels.
     */
    label: string;
    icon?: GlyphName;
    tone?: 'accent' | 'danger';
    /**
     * Leaving it out shows the row. Only rows that depend on a condition have to set it.
     */
    isShown?: boolean;
    onPress: () => void;
    testID?: string;
}

/** Rows that open screens or links. */
export function SettingsRows({rows}: {rows: readonly SettingsRow[]}) {
    return (
        <div className="group">
            {rows
                .filter(({isShown = true}) => isShown)
                .map(({label, icon, tone, onPress, testID}) => (
                    <Row key={label} icon={icon} tone={tone} title={label} onPress={onPress} testID={testID} />
                ))}
        </div>
    );
}
