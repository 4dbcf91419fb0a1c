/*
 * Lays out a row of any content, with a round check marker in front on request, and makes it
 * pressable if it is enabled and has a handler. The selection belongs to the parent: the row shows
 * `selected` and reports presses, but changes nothing itself. For screen readers a selectable row
 * is a checkbox, whether or not it can be pressed.
 */
import type {ReactNode} from 'react';
import {useTheme} from '@/hooks/use_theme';
import {concatStyles, makeStyleSheetFromTheme} from '@/styles/style_sheet';
import {changeOpacity} from '@/utils/colors';
import {ConditionalTouchable} from './conditional_touchable';
import {OrvicIcon} from './orvic_icon';

export interface SelectableRowProps {
    onPress?: () => void;
    enabled?: boolean;
    /** A marker in front of the content shows whether the row is selected. */
    selectable?: boolean;
    /**
     * Has no effect unless `selectable` is set.
     */
    selected?: boolean;
    testID?: string;
    children: ReactNode;
}

/**
 * The check icon is rendered in both states. The marker's colour is transparent until `selected`
 * overrides it, so the row doesn't shift when the selection changes. `disabled` dims the marker
 * alone, not the content.
 */
const getStyles = makeStyleSheetFromTheme(theme => ({
    touchable: {display: 'block', width: '100%'},
    row: {display: 'flex', alignItems: 'center', gap: 12, minHeight: 64, padding: '8px 16px'},
    marker: {
        display: 'flex',
        flex: 'none',
        alignItems: 'center',
        justifyContent: 'center',
        width: 28,
        height: 28,
        border: `1px solid ${changeOpacity(theme.centerChannelColor, 0.56)}`,
        borderRadius: '50%',
        color: 'transparent',
    },
    selected: {borderColor: theme.buttonBg, background: theme.buttonBg, color: theme.buttonColor},
    disabled: {opacity: 0.4},
}));

export function SelectableRow({
    onPress,
    enabled = true,
    selectable = false,
    selected = false,
    testID,
    children,
}: SelectableRowProps) {
    const styles = getStyles(useTheme());
    // An enabled row without a handler can't be pressed either, but it isn't marked as disabled:
    // the marker's opacity and `aria-disabled` depend on `enabled` alone.
    const touchable = enabled && onPress !== undefined;
    // Undefined for a row that isn't selectable, so that spreading it adds no attributes. A row
    // that can't be pressed gets these attributes on the inner span too, where `!touchable &&
    // mark` spreads to nothing if the row is touchable.
    const mark = selectable
        ? ({role: 'checkbox', 'aria-checked': selected, 'aria-disabled': !enabled} as const)
        : undefined;
    return (
        <ConditionalTouchable
            touchable={touchable}
            onPress={onPress}
            className={styles.touchable}
            testID={testID}
            {...mark}
        >
            <span className={styles.row} {...(!touchable && mark)}>
                {selectable && (
                    <span
                        className={concatStyles(
                            styles.marker,
                            selected && styles.selected,
                            !enabled && styles.disabled,
                        )}
                    >
                        <OrvicIcon name="check" size={20} />
                    </span>
                )}
                {children}
            </span>
        </ConditionalTouchable>
    );
}
