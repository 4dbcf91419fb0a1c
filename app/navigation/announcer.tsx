import {useSyncExternalStore} from 'react';
import {signal} from '@/utils/emitter';

/** Long enough for screen readers that look at a new text only after a moment. */
const KEPT_MS = 5000;

interface Announcement {
    key: number;
    text: string;
}

let announcements: readonly Announcement[] = [];
let keys = 0;
const changed = signal();

const show = (next: readonly Announcement[]): void => {
    announcements = next;
    changed.notify();
};

/** Lets screen readers read out a text that doesn't appear where the user is. */
export function announce(text: string): void {
    keys += 1;
    const added = {key: keys, text};
    show([...announcements, added]);
    setTimeout(() => show(announcements.filter(each => each !== added)), KEPT_MS);
}

/** Contains the announcements. They are removed afterwards, so that nobody comes across them when exploring the page. */
export function Announcer() {
    const shown = useSyncExternalStore(changed.listen, () => announcements);
    return (
        <div role="log" className="visually-hidden">
            {shown.map(({key, text}) => (
                <p key={key}>{text}</p>
            ))}
        </div>
    );
}
