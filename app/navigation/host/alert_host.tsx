import {useSyncExternalStore} from 'react';
import {Dialog} from '@/components/kit/dialog';
import {useText} from '@/i18n/use_text';
import {alerts} from '../alert';

/** Draws the alert whose turn it is. */
export function AlertHost() {
    const say = useText();
    const entry = useSyncExternalStore(alerts.subscribe, alerts.first);
    if (!entry) {
        return null;
    }
    const {title, text, buttons, cancelable, onDismiss} = entry.item;
    return (
        <Dialog
            key={entry.key}
            title={title}
            text={text}
            actions={buttons.length ? buttons : [{text: say('mobile.server_upgrade.button')}]}
            cancelable={cancelable}
            onDismiss={onDismiss}
            onGone={alerts.removeFirst}
        />
    );
}
