import {isComposing, isOnScreenKey} from '@platform/keyboard';
import type {KeyboardEvent} from 'react';

/**
 * Whether a key press sends the message or the short form: Enter without other keys on a physical keyboard. With an input
 * method, Enter completes a word. On an on-screen keyboard, it starts a new line, or does nothing.
 */
export const isSendKey = (event: KeyboardEvent): boolean =>
    event.key === 'Enter' &&
    !isOnScreenKey(event) &&
    !isComposing(event.nativeEvent) &&
    !(event.shiftKey || event.altKey || event.ctrlKey || event.metaKey);
