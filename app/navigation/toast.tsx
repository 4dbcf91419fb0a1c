import {useSyncExternalStore} from 'react';
import {createQueue} from './queue';
import './toast.css';

const toasts = createQueue<string>();

/** Says something in passing, callable from anywhere. */
export const showToast = toasts.add;

/** Draws the toast whose turn it is. */
export function ToastHost() {
    const entry = useSyncExternalStore(toasts.subscribe, toasts.first);
    return (
        <div className="toast-host" role="status">
            {entry && (
                <p key={entry.key} className="toast" onAnimationEnd={toasts.removeFirst}>
                    {entry.item}
                </p>
            )}
        </div>
    );
}
