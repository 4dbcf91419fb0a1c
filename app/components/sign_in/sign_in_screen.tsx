import {afterFrame} from '@platform/frames';
import {onRotation} from '@platform/orientation';
import {focusForTyping} from '@platform/text_boxes';
import {createContext, type ReactNode, useEffect, useId, useLayoutEffect, useRef} from 'react';
import {AppLogo} from '@/components/icons/app_logo';
import {ErrorText, type ShownError} from '@/components/kit/fields/error_text';
import {THEMES} from '@/model/themes/themes';
import {concatStyles} from '@/styles/class_names';
import {themeStyle} from '@/styles/theme';
import styles from './sign_in_screen.module.css';

interface Props {
    title?: ReactNode;
    subtitle?: ReactNode;
    error?: ShownError | null;
    /** Shown at the bottom of the screen. */
    footer?: ReactNode;
    /** For a screen that usually closes within half a second. */
    delayed?: boolean;
    children?: ReactNode;
}

const style = themeStyle(THEMES.denim);

/** The id of the error message, if there is one. */
export const ErrorId = createContext<string | undefined>(undefined);

/**
 * The layout of all sign-in screens: logo, title, error message and content. It focuses the first field, unless that
 * opens the on-screen keyboard. A `delayed` screen shows only the logo and errors at first.
 */
export function SignInScreen({title, subtitle, error, footer, delayed = false, children}: Props) {
    const screen = useRef<HTMLElement>(null);
    const errorId = useId();
    useEffect(() => {
        const field = screen.current?.querySelector<HTMLElement>('input:not([readonly])');
        const focus = () => focusForTyping(field ?? null);
        return afterFrame(() => {
            focus();
            // Nothing behind an alert can have the focus, such as the one about an expired session.
            document.querySelector('dialog[open]')?.addEventListener('close', focus, {once: true});
        });
    }, []);
    useEffect(() => onRotation(() => screen.current?.scrollTo({top: 0, behavior: 'smooth'})), []);
    useLayoutEffect(() => {
        if (error) {
            screen.current?.scrollTo({top: 0});
        }
    }, [error]);
    return (
        <main ref={screen} className={concatStyles('themed', styles.screen)} style={style}>
            <div className={concatStyles(styles.column, delayed && styles.delayed)}>
                <AppLogo viewBox="-55 -56 512 512" className={styles.logo} />
                {title && <h2 className={styles.title}>{title}</h2>}
                {subtitle && <p className={styles.subtitle}>{subtitle}</p>}
                <ErrorText id={errorId} error={error} className={styles.error} />
                <div className={styles.content}>
                    <ErrorId value={error ? errorId : undefined}>{children}</ErrorId>
                </div>
            </div>
            {footer}
        </main>
    );
}
