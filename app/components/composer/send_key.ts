import type {KeyboardEvent} from 'react';

/** What browsers tell of every key while an input method is at work. */
const PROCESSED = 229;

/**
 * Whether a key sends the message: Enter on a real keyboard. An input method takes Enter to end a word, and keyboards on
 * the screen, which name no key of their own, begin a new line.
 */
export const isSendKey = (event: KeyboardEvent): boolean =>
    event.key === 'Enter' &&
    event.code !== '' &&
    event.keyCode !== PROCESSED &&
    !event.nativeEvent.isComposing &&
    !(event.shiftKey || event.altKey || event.ctrlKey || event.metaKey);
