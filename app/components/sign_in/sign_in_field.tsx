import type {ComponentProps} from 'react';
import {GlobalStyles} from '@/styles/global_styles';
import {concatStyles, createStyleSheet} from '@/styles/style_sheet';

interface Props extends ComponentProps<'input'> {
    /**
     * Stands in the field while that is empty, and small above the text afterwards. Where a placeholder is given, the
     * screen says already what the field is for, and only screen readers are told.
     */
    label: string;
}

/** Any fainter, and it can't be read. */
const FAINT = 'rgba(0, 0, 0, 0.6)';

const styles = createStyleSheet({
    field: {position: 'relative', display: 'block'},
    input: {
        width: '100%',
        height: 56,
        textOverflow: 'ellipsis',
        '&::placeholder': {color: FAINT, opacity: 1},
        '&:not(:placeholder-shown):not(:last-child)': {paddingTop: 18},
        '&:read-only': {background: '#e3e3e3'},
    },
    label: {
        position: 'absolute',
        inset: '12px 17px auto',
        overflow: 'hidden',
        color: FAINT,
        fontSize: 12,
        lineHeight: '16px',
        textOverflow: 'ellipsis',
        whiteSpace: 'nowrap',
        pointerEvents: 'none',
        ':placeholder-shown + &': {opacity: 0},
    },
});

/** A field of a sign-in form. What is typed stays in it: nothing else holds a password. */
export function SignInField({label, placeholder, ...input}: Props) {
    return (
        <label className={styles.field}>
            <input
                autoCapitalize="none"
                autoCorrect="off"
                spellCheck={false}
                {...input}
                placeholder={placeholder ?? label}
                aria-label={label}
                className={concatStyles(GlobalStyles.inputBox, styles.input)}
            />
            {placeholder === undefined && (
                <span className={styles.label} aria-hidden>
                    {label}
                </span>
            )}
        </label>
    );
}
