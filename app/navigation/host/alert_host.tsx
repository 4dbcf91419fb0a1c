/*
 * Draws the head of the `alerts` queue as a dialog; the entry is removed only at `onGone`, so the
 * next alert waits until then.
 */
import {useSyncExternalStore} from 'react';
import {Dialog} from '@/components/kit/dialog';
import {useText} from '@/i18n/use_text';
import {alerts} from '../alert';

/** Shows the first alert of the queue. */
export function AlertHost() {
    const text = useText();
    const entry = useSyncExternalStore(alerts.subscribe, alerts.first);
    if (!entry) {
        return null;
    }
    const {title, text: message, buttons, cancelable, onDismiss} = entry.item;
    // `key` remounts the dialog for each entry, so no state carries over between alerts. Empty
    // `buttons` gives one default button.
    return (
        <Dialog
            key={entry.key}
            title={title}
            text={message}
            actions={buttons.length ? buttons : [{text: text('mobile.server_upgrade.button')}]}
            cancelable={cancelable}
            onDismiss={onDismiss}
            onGone={() => alerts.remove(other => other === entry)}
        />
    );
}
