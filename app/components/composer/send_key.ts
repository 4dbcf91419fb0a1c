import type {KeyboardEvent} from 'react';

/** The code that browsers report for each key that an input method handles. */
const INPUT_METHOD_KEY_CODE = 229;

/**
 * Whether a key press sends the message: Enter without other keys on a physical keyboard. With an input method, Enter
 * completes a word. On-screen keyboards, which report no `code`, start a new line.
 */
export const isSendKey = (event: KeyboardEvent): boolean =>
    event.key === 'Enter' &&
    event.code !== '' &&
    event.keyCode !== INPUT_METHOD_KEY_CODE &&
    !event.nativeEvent.isComposing &&
    !(event.shiftKey || event.altKey || event.ctrlKey || event.metaKey);
