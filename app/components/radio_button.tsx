/*
 * Renders one option as a native radio input inside its label, so that a tap anywhere on the row
 * counts. The row sets two CSS variables, `--mark` and `--ripple`, from the state of the input it
 * holds, and the button reads them for its border, dot and halo. Whether it is checked comes from
 * the parent alone: a tap only reports the value.
 */
import {useTheme} from '@/hooks/use_theme';
import {makeStyleSheetFromTheme} from '@/styles/style_sheet';
import {changeOpacity} from '@/utils/colors';

export interface RadioButtonProps {
    /** Shared by the buttons of which one alone can be checked. */
    name: string;
    value: string;
    label: string;
    checked?: boolean;
    disabled?: boolean;
    /**
     * Gets the button's own `value`, so one handler can serve a whole group. A tap on the button
     * that is already checked reports nothing.
     */
    onCheck?: (value: string) => void;
    testID?: string;
}

/**
 * The ripple starts as the button colour at opacity 0, so that only its opacity changes while the
 * shadow fades in.
 */
const getStyles = makeStyleSheetFromTheme(theme => ({
    row: {
        '--mark': changeOpacity(theme.centerChannelColor, 0.75),
        '--ripple': changeOpacity(theme.buttonBg, 0),
        display: 'flex',
        alignItems: 'center',
        gap: 16,
        minHeight: 48,
        padding: '8px 16px',
        color: theme.centerChannelColor,
        fontSize: 16,
        lineHeight: 24,
        '&:has(:checked)': {'--mark': theme.buttonBg},
        '&:active': {'--ripple': changeOpacity(theme.buttonBg, 0.12)},
        '&:has(:disabled)': {opacity: 0.4},
    },
    button: {
        flex: 'none',
        width: 20,
        height: 20,
        margin: 2,
        border: '2px solid var(--mark)',
        borderRadius: '50%',
        boxShadow: '0 0 0 12px var(--ripple)',
        appearance: 'none',
        transition: 'box-shadow 250ms, border-color 100ms',
        '&::before': {
            content: '""',
            display: 'block',
            width: 10,
            height: 10,
            margin: 3,
            borderRadius: '50%',
            background: 'var(--mark)',
            scale: 0,
            transition: 'scale 100ms',
        },
        '&:checked::before': {scale: 1},
        '&:focus-visible': {outlineOffset: 4},
    },
}));

/**
 * `checked` falls back to false, which keeps the input controlled: if the parent doesn't pass a
 * new value after a tap, React sets the input back.
 */
export function RadioButton({name, value, label, checked = false, disabled, onCheck, testID}: RadioButtonProps) {
    const styles = getStyles(useTheme());
    return (
        <label className={styles.row} data-testid={testID}>
            <input
                type="radio"
                className={styles.button}
                name={name}
                value={value}
                checked={checked}
                disabled={disabled}
                onChange={() => onCheck?.(value)}
            />
            {label}
        </label>
    );
}
