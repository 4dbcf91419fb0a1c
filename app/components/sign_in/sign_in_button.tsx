import type {ComponentProps} from 'react';
import {LoadingSpinner} from '@/components/loading_spinner';
import {GlobalStyles} from '@/styles/global_styles';
import {concatStyles, createStyleSheet} from '@/styles/style_sheet';

/** Colours that a server may give its buttons. */
export interface ButtonColors {
    background?: string;
    border?: string;
    text?: string;
}

interface Props extends Omit<ComponentProps<'button'>, 'style'> {
    colors?: ButtonColors;
    /** All that is seen of it is a spinner. It keeps the focus, which would be lost with the button. */
    busy?: boolean;
}

const styles = createStyleSheet({
    button: {
        gap: 10,
        width: '100%',
        borderColor: 'transparent',
        background: '#1c58d9',
        color: '#fff',
        fontSize: 17,
        fontWeight: 600,
        '&:active:enabled': {background: '#1c58d9', filter: 'brightness(0.85)'},
        '&:focus-visible': {outline: '2px solid #1b1d22', outlineOffset: 2},
    },
    busy: {background: 'none', color: '#1c58d9', '&:active:enabled': {background: 'none'}},
});

/** What a sign-in screen is there to do. */
export function SignInButton({colors = {}, busy = false, className, children, ...button}: Props) {
    // Longhands, since a server's text must not become anything but a colour.
    const style = {
        backgroundColor: colors.background || undefined,
        borderColor: colors.border || undefined,
        color: colors.text || undefined,
    };
    return (
        <button
            type="submit"
            {...button}
            aria-disabled={busy}
            style={busy ? undefined : style}
            className={concatStyles(GlobalStyles.signupButton, styles.button, busy && styles.busy, className)}
        >
            {busy ? <LoadingSpinner size="small" /> : children}
        </button>
    );
}
