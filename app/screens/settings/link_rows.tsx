/*
 * Turns a list of descriptions into a group of pressable rows, leaving out the hidden ones. All
 * rows share one `useSinglePress`, so a press on one also counts for the others.
 */
import type {GlyphName} from '@/components/icons/icon_glyphs';
import {Row} from '@/components/kit/rows/row';
import {useSinglePress} from '@/hooks/use_single_press';

export interface LinkRow {
    /**
     * Also the React key of the row, so it must be unique within the list.
     */
    label: string;
    icon?: GlyphName;
    tone?: 'accent' | 'danger';
    /**
     * Shown if left out: `undefined` becomes true.
     */
    isShown?: boolean;
    open: () => void;
    testID?: string;
}

/** Rows that lead to more settings, of which one opens at a time. */
export function LinkRows({rows}: {rows: readonly LinkRow[]}) {
    const press = useSinglePress();
    return (
        <div className="group">
            {rows
                .filter(({isShown = true}) => isShown)
                .map(({label, icon, tone, open, testID}) => (
                    <Row
                        key={label}
                        icon={icon}
                        tone={tone}
                        title={label}
                        onPress={() => press(open)}
                        testID={testID}
                    />
                ))}
        </div>
    );
}
