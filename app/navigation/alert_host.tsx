/*
 * Shows the first alert of the queue as a modal dialog. Buttons, Escape, a tap beside it and Back
 * all lead to the dialog's `close` event, which runs one action and then takes the alert out of
 * the queue. That makes the next alert the first, and `AlertHost` draws it.
 */
import {type CSSProperties, useEffect, useEffectEvent, useId, useRef, useSyncExternalStore} from 'react';
import {useText} from '@/i18n/use_text';
import {type AlertRecord, alerts} from './alert';
import './alert.css';
import {getCurrentTheme} from './helpers';
import {whenStill} from './motion';
import {Navigation} from './service';

/** Draws the alert whose turn it is. */
export function AlertHost() {
    const entry = useSyncExternalStore(alerts.subscribe, alerts.first);
    // The key gives each alert a dialog of its own. Without it, React would keep the closed
    // element for the next alert, and the effect that opens it would not run again.
    return entry && <AlertDialog key={entry.key} alert={entry.item} />;
}

function AlertDialog({alert}: {alert: AlertRecord}) {
    const {title, text, cancelable, onDismiss} = alert;
    const id = useId();
    const say = useText();
    const dialog = useRef<HTMLDialogElement>(null);
    const theme = getCurrentTheme();
    // This button has no `onPress`, so it just closes the alert.
    const buttons = alert.buttons.length ? alert.buttons : [{text: say('mobile.server_upgrade.button')}];

    // If the alert isn't cancelable, Back does nothing here. Closing without a value leaves
    // `returnValue` empty, as no button was pressed.
    const dismiss = useEffectEvent(() => {
        if (cancelable) {
            dialog.current?.close();
        }
    });
    // Runs once per alert. The returned function removes the Back handler when the dialog is
    // unmounted.
    useEffect(() => {
        dialog.current?.showModal();
        return Navigation.handleBack(() => dismiss());
    }, []);

    return (
        <dialog
            ref={dialog}
            className="alert"
            style={
                {
                    '--background': theme.centerChannelBg,
                    '--color': theme.centerChannelColor,
                    '--accent': theme.linkColor,
                    '--danger': theme.errorTextColor,
                } as CSSProperties
            }
            role="alertdialog"
            aria-labelledby={`${id}title ${id}text`}
            closedby={cancelable ? 'any' : 'none'}
            onClose={({currentTarget}) => {
                // The form closes the dialog with the number of the button that was pressed.
                const pressed = currentTarget.returnValue && buttons[Number(currentTarget.returnValue)];
                // Removing the alert unmounts the dialog, so this waits. The action below runs
                // before it, while this alert is still the first in the queue.
                whenStill(currentTarget).then(alerts.removeFirst);
                // The first button's value is the text "0", which counts as true, unlike the
                // number. A pressed button without `onPress` does nothing, and `onDismiss` isn't
                // called in its place.
                (pressed ? pressed.onPress : onDismiss)?.();
            }}
        >
            <form method="dialog">
                {title && <h2 id={`${id}title`}>{title}</h2>}
                {text && <p id={`${id}text`}>{text}</p>}
                <div>
                    {buttons.map((button, index) => (
                        // biome-ignore lint/suspicious/noArrayIndexKey: an alert's buttons never change
                        <button key={index} type="submit" value={index} data-style={button.style}>
                            {button.text}
                        </button>
                    ))}
                </div>
            </form>
        </dialog>
    );
}
