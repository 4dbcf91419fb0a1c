import {bringsUpKeyboard, isComposing, restoreCaret} from '@platform/keyboard';
import {openBelowCover} from '@platform/screen_cover';
import {hasUnfinishedText, isInMidText} from '@platform/typing';
import {type MouseEvent, type ReactNode, useEffectEvent, useId, useLayoutEffect, useRef, useState} from 'react';
import {animationsEnded} from '@/navigation/host/animations';
import {rememberPlace} from '@/navigation/host/focus';
import {Navigation} from '@/navigation/service';
import {concatStyles} from '@/styles/class_names';

export interface DialogAction {
    text: string;
    style?: 'default' | 'cancel' | 'destructive';
    onPress?: () => void;
    testID?: string;
}

interface Props {
    title?: ReactNode;
    text?: ReactNode;
    /** Content such as rows with radio buttons or switches. */
    children?: ReactNode;
    /** The buttons. Each closes the dialog. Enter in a text field presses the last one. */
    actions: readonly DialogAction[];
    /** Whether Back, Escape and a tap outside close the dialog. True by default. */
    cancelable?: boolean;
    /** Called when the dialog closes without an action. */
    onDismiss?: () => void;
    /** Called after the exit animation. */
    onGone: () => void;
    testID?: string;
}

/** Whether a click is beside the dialog. The browser reports it as a click on the dialog. */
function isOnBackdrop({target, currentTarget, clientX, clientY}: MouseEvent<HTMLElement>): boolean {
    const {left, right, top, bottom} = currentTarget.getBoundingClientRect();
    return target === currentTarget && (clientX < left || clientX > right || clientY < top || clientY > bottom);
}

/**
 * A modal dialog with a question or a choice. It opens when it is mounted and closes when the user answers. Then it
 * calls `onGone`, which has to unmount it.
 */
export function Dialog({title, text, children, actions, cancelable = true, onDismiss, onGone, testID}: Props) {
    const id = useId();
    const dialog = useRef<HTMLDialogElement>(null);
    // The user may go on typing for a moment after the keyboard has closed. These touches must not close the dialog.
    const [closesKeyboard] = useState(() => bringsUpKeyboard(document.activeElement ?? document.body));
    const beganOnBackdrop = useRef(false);
    // Removes the handler for Back when the dialog closes, so that Back works on the screen behind during the exit
    // animation.
    const removeBackHandler = useRef(() => {});
    const findLastFocused = useRef<() => HTMLElement | undefined>(undefined);
    const isHandled = useRef(false);
    const dismiss = useEffectEvent(() => {
        if (cancelable) {
            removeBackHandler.current();
            dialog.current?.close();
        }
    });
    const onClose = (element: HTMLDialogElement) => {
        if (isHandled.current) {
            return;
        }
        isHandled.current = true;
        removeBackHandler.current();
        // The browser can't return the focus to a button that is disabled until the question is answered.
        if (element.contains(document.activeElement)) {
            findLastFocused.current?.()?.focus({preventScroll: true});
        } else {
            restoreCaret();
        }
        const pressed = element.returnValue && actions[Number(element.returnValue)];
        animationsEnded(element).then(onGone);
        (pressed ? pressed.onPress : onDismiss)?.();
    };
    // A layout effect, so that the handler is in place before the user can press Back.
    useLayoutEffect(() => {
        const focused = document.activeElement as HTMLElement;
        const findPlace = rememberPlace(focused);
        const screen = focused.closest<HTMLElement>('[data-screen]') ?? undefined;
        findLastFocused.current = () => {
            const place = findPlace();
            // The dialog may tell that the channel is lost. Another one has replaced it below.
            return place?.isConnected ? place : screen;
        };
        if (dialog.current) {
            openBelowCover(dialog.current);
        }
        // From there, the arrow keys go on to the next choice.
        dialog.current?.querySelector<HTMLElement>('.radio:checked')?.focus();
        removeBackHandler.current = Navigation.handleBack(() => dismiss());
        return removeBackHandler.current;
    }, []);
    const safeAction = actions.find(({style}) => style !== 'destructive');
    return (
        <dialog
            ref={dialog}
            className="dialog on-raised"
            role={children ? undefined : 'alertdialog'}
            aria-labelledby={`${id}title ${id}text`}
            // With "any", the browser itself would close the dialog, even with the second click of a double click.
            closedby={cancelable ? 'closerequest' : 'none'}
            data-testid={testID}
            onKeyDown={event => {
                // Enter in a text field triggers the last action.
                if (
                    event.key === 'Enter' &&
                    event.target instanceof HTMLInputElement &&
                    !isComposing(event.nativeEvent)
                ) {
                    event.preventDefault();
                    event.currentTarget.close(String(actions.length - 1));
                }
            }}
            onKeyUp={event => {
                // Users may go on with the next word without looking up. Enter still presses the button.
                if (!children && event.key === ' ' && hasUnfinishedText()) {
                    event.preventDefault();
                }
            }}
            // Safari doesn't support `closedby`.
            onCancel={event => cancelable || event.preventDefault()}
            onPointerDown={event => {
                // Selecting the text of a field can end beside the dialog.
                beganOnBackdrop.current = !closesKeyboard && isOnBackdrop(event);
            }}
            onClickCapture={event => {
                // A key can belong to the text that the user was typing when the alert opened.
                if (!children && isInMidText()) {
                    event.preventDefault();
                    event.stopPropagation();
                }
            }}
            onClick={event => {
                if (cancelable && beganOnBackdrop.current && isOnBackdrop(event)) {
                    event.currentTarget.close();
                }
            }}
            onClose={({currentTarget}) => onClose(currentTarget)}
        >
            {title && <h2 id={`${id}title`}>{title}</h2>}
            {/* Some translations begin with a line break. */}
            {text && <p id={`${id}text`}>{typeof text === 'string' ? text.trim() : text}</p>}
            {children && <div className="dialog-content">{children}</div>}
            <footer>
                {actions.map((action, index) => (
                    <button
                        // biome-ignore lint/suspicious/noArrayIndexKey: a dialog's actions never change
                        key={index}
                        type="button"
                        className={concatStyles('button', action.style === 'destructive' && 'button-danger')}
                        // biome-ignore lint/a11y/noAutofocus: a dialog focuses its first button, and Enter must not delete anything
                        autoFocus={!children && action === safeAction}
                        data-testid={action.testID}
                        onClick={() => {
                            if (dialog.current) {
                                dialog.current.close(String(index));
                                // Safari lets the action open a page only with the click, not with the event "close".
                                onClose(dialog.current);
                            }
                        }}
                    >
                        {action.text}
                    </button>
                ))}
            </footer>
        </dialog>
    );
}
