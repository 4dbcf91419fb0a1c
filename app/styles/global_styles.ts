/*
 * Defines one fixed set of styles when the module loads, with no theme as input. Numbers follow
 * `rulesOf`: `fontSize: 32` means pixels, and so does `lineHeight: 40`, while `flex` and
 * `fontWeight` stay plain. A larger font therefore needs a larger line height beside it.
 */
import {createStyleSheet} from './style_sheet';

/**
 * Has to stay readable on the white backgrounds of `container` and `inputBox`, which are fixed
 * too.
 */
const TEXT = '#3f4350';
/**
 * The pressed button's background repeats this color as `rgba(56,111,229,0.12)`, so change both
 * together.
 */
const ACCENT = '#386fe5';

/** What sign-in screens share. They come before any theme, and look the same in all. */
export const GlobalStyles = createStyleSheet({
    container: {
        display: 'flex',
        flex: 1,
        flexDirection: 'column',
        alignItems: 'center',
        justifyContent: 'center',
        minHeight: 0,
        background: 'white',
        color: TEXT,
        colorScheme: 'light',
    },
    signupContainer: {padding: '0 24px'},
    header: {margin: '16px 0', fontSize: 32, fontWeight: 600, lineHeight: 40, textAlign: 'center'},
    subheader: {marginBottom: 16, color: '#63677a', fontSize: 16, lineHeight: 24, textAlign: 'center'},
    signupButton: {
        display: 'flex',
        alignItems: 'center',
        justifyContent: 'center',
        alignSelf: 'stretch',
        minHeight: 48,
        marginTop: 12,
        padding: '8px 16px',
        border: `1px solid ${ACCENT}`,
        borderRadius: 8,
        color: ACCENT,
        textAlign: 'center',
        '&:active:enabled': {background: 'rgba(56,111,229,0.12)'},
        '&:disabled': {opacity: 0.5},
    },
    signupButtonText: {color: ACCENT, fontSize: 17, fontWeight: 600, lineHeight: 24, textAlign: 'center'},
    label: {fontSize: 20, lineHeight: 28},
    errorLabel: {margin: '16px 0', fontSize: 14, lineHeight: 20, textAlign: 'left'},
    inputBox: {
        alignSelf: 'stretch',
        height: 48,
        margin: '4px 0',
        padding: '0 16px',
        border: '1px solid #8d93a5',
        borderRadius: 8,
        background: 'white',
        color: TEXT,
        fontSize: 16,
        '&:focus': {borderColor: ACCENT, outline: `1px solid ${ACCENT}`},
    },
});
