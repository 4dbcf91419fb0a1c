import {onRotation} from '@platform/orientation';
import {type ReactNode, useEffect, useRef} from 'react';
import {AppLogo} from '@/components/app_logo';
import {ErrorText, type ShownError} from '@/components/error_text';
import {ThemedStatusBar} from '@/components/themed_status_bar';
import {GlobalStyles} from '@/styles/global_styles';
import {concatStyles, createStyleSheet} from '@/styles/style_sheet';

interface Props {
    title?: ReactNode;
    subtitle?: ReactNode;
    error?: ShownError | null;
    /** Stands at the lower edge. */
    footer?: ReactNode;
    /** The mark stands alone at first: what is soon over needs no words. */
    patient?: boolean;
    children?: ReactNode;
}

/** Above an open keyboard there is room for the form and little else. */
const CRAMPED = '@media (max-height: 500px)';

const styles = createStyleSheet({
    screen: {
        justifyContent: 'normal',
        padding: 'max(24px, var(--inset-top)) var(--inset-right) max(16px, var(--inset-bottom)) var(--inset-left)',
        overflowY: 'auto',
    },
    // Automatic margins centre what fits, and leave the top of what doesn't within reach.
    column: {
        display: 'flex',
        flexDirection: 'column',
        width: '100%',
        maxWidth: 448,
        margin: 'auto 0',
        // An error of one line finds its place free: nothing moves away from under the finger.
        '& > :not([role=alert]) + form': {marginTop: 28, [CRAMPED]: {marginTop: 0}},
    },
    patient: {'& > :not(svg, [role=alert])': {transition: 'opacity 200ms 500ms', '@starting-style': {opacity: 0}}},
    logo: {flex: 'none', alignSelf: 'center', height: 72, marginBottom: 16, [CRAMPED]: {height: 40, marginBottom: 8}},
    title: {marginTop: 0, overflowWrap: 'anywhere', [CRAMPED]: {fontSize: 24, lineHeight: '32px'}},
    subtitle: {textWrap: 'balance', [CRAMPED]: {'h2 + &': {display: 'none'}}},
    error: {
        margin: '0 0 8px',
        color: '#c43133',
        overflowWrap: 'anywhere',
        textAlign: 'center',
        whiteSpace: 'pre-line',
    },
});

/** What every step of signing in has in common: the app's mark, what the step is about, and what went wrong. */
export function SignInScreen({title, subtitle, error, footer, patient = false, children}: Props) {
    const screen = useRef<HTMLDivElement>(null);
    useEffect(() => onRotation(() => screen.current?.scrollTo({top: 0, behavior: 'smooth'})), []);
    useEffect(() => {
        if (error) {
            screen.current?.scrollTo({top: 0});
        }
    }, [error]);
    return (
        <div ref={screen} className={concatStyles(GlobalStyles.container, styles.screen)}>
            <ThemedStatusBar />
            <div className={concatStyles(GlobalStyles.signupContainer, styles.column, patient && styles.patient)}>
                <AppLogo viewBox="0 50 400 300" className={styles.logo} />
                {title && <h2 className={concatStyles(GlobalStyles.header, styles.title)}>{title}</h2>}
                {subtitle && <p className={concatStyles(GlobalStyles.subheader, styles.subtitle)}>{subtitle}</p>}
                <ErrorText error={error} className={styles.error} />
                {children}
            </div>
            {footer}
        </div>
    );
}
