import {useSyncExternalStore} from 'react';
import {createQueue} from './queue';

interface Toast {
    text: string;
    onGone?: () => void;
}

const toasts = createQueue<Toast>();

/** Shows a short message that disappears by itself. `onGone` is called afterwards. */
export const showToast = (text: string, onGone?: () => void): void => toasts.add({text, onGone});

/** Shows the first toast of the queue. */
export function ToastHost() {
    const entry = useSyncExternalStore(toasts.subscribe, toasts.first);
    const remove = () => {
        toasts.removeFirst();
        entry?.item.onGone?.();
    };
    return (
        <div role="status">
            {entry && (
                <p key={entry.key} className="toast" onAnimationEnd={remove}>
                    {entry.item.text}
                </p>
            )}
        </div>
    );
}
