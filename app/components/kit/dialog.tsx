import {type ReactNode, useEffectEvent, useId, useLayoutEffect, useRef} from 'react';
import {animationsEnded} from '@/navigation/host/animations';
import {Navigation} from '@/navigation/service';
import {concatStyles} from '@/styles/class_names';

export interface DialogAction {
    text: string;
    style?: 'default' | 'cancel' | 'destructive';
    onPress?: () => void;
    disabled?: boolean;
    testID?: string;
}

interface Props {
    title?: ReactNode;
    /** The question. */
    text?: ReactNode;
    /** Choices: rows with radio buttons or switches. */
    children?: ReactNode;
    /** Each of them closes the dialog. */
    actions: readonly DialogAction[];
    /** Back, Escape and a tap beside it close it. */
    cancelable?: boolean;
    /** It was closed without an action. */
    onDismiss?: () => void;
    /** It has played its way out and can be taken away. */
    onGone: () => void;
    testID?: string;
}

/** A question, or a choice. It opens when it is drawn, and closes by itself. */
export function Dialog({title, text, children, actions, cancelable = true, onDismiss, onGone, testID}: Props) {
    const id = useId();
    const dialog = useRef<HTMLDialogElement>(null);
    // On its way out it leaves Back to what lies behind it.
    const giveUpBack = useRef(() => {});
    const dismiss = useEffectEvent(() => {
        if (cancelable) {
            giveUpBack.current();
            dialog.current?.close();
        }
    });
    // Before the next press, which may be Back already.
    useLayoutEffect(() => {
        dialog.current?.showModal();
        giveUpBack.current = Navigation.handleBack(() => dismiss());
        return giveUpBack.current;
    }, []);
    return (
        <dialog
            ref={dialog}
            className="dialog on-raised"
            role={children ? undefined : 'alertdialog'}
            aria-labelledby={`${id}title ${id}text`}
            closedby={cancelable ? 'any' : 'none'}
            data-testid={testID}
            onKeyDown={event => {
                // In a field, it stands for the last action.
                if (
                    event.key === 'Enter' &&
                    event.target instanceof HTMLInputElement &&
                    !event.nativeEvent.isComposing
                ) {
                    event.preventDefault();
                    event.currentTarget.close(String(actions.length - 1));
                }
            }}
            onClose={({currentTarget}) => {
                giveUpBack.current();
                const pressed = currentTarget.returnValue && actions[Number(currentTarget.returnValue)];
                animationsEnded(currentTarget).then(onGone);
                (pressed ? pressed.onPress : onDismiss)?.();
            }}
        >
            {title && <h2 id={`${id}title`}>{title}</h2>}
            {text && <p id={`${id}text`}>{text}</p>}
            {children && <div className="dialog-content">{children}</div>}
            <footer>
                {actions.map((action, index) => (
                    <button
                        // biome-ignore lint/suspicious/noArrayIndexKey: a dialog's actions never change
                        key={index}
                        type="button"
                        className={concatStyles('button', action.style === 'destructive' && 'button-danger')}
                        disabled={action.disabled}
                        data-testid={action.testID}
                        onClick={() => dialog.current?.close(String(index))}
                    >
                        {action.text}
                    </button>
                ))}
            </footer>
        </dialog>
    );
}
