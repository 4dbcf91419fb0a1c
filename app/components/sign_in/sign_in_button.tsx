import type {ComponentProps} from 'react';
import {LoadingSpinner} from '@/components/loading_spinner';
import {GlobalStyles} from '@/styles/global_styles';
import {classNames, createStyleSheet} from '@/styles/style_sheet';

/** Colours that a server may give its buttons. */
export interface ButtonColors {
    background?: string;
    border?: string;
    text?: string;
}

interface Props extends Omit<ComponentProps<'button'>, 'style'> {
    colors?: ButtonColors;
    /** A spinner takes the button's place. */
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
    busy: {height: 48, marginTop: 12, color: '#1c58d9'},
});

/** What a sign-in screen is there to do. */
export function SignInButton({colors = {}, busy = false, className, ...button}: Props) {
    if (busy) {
        return (
            <div className={styles.busy}>
                <LoadingSpinner size="small" />
            </div>
        );
    }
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
            style={style}
            className={classNames(GlobalStyles.signupButton, styles.button, className)}
        />
    );
}
