import {afterFrame} from '@platform/frames';
import {focusForTyping} from '@platform/keyboard';

/**
 * Lets the user type into the field at once, unless that opens the on-screen keyboard or interrupts other typing. Another
 * screen that is still closing above the field delays this, as covered fields can't have the focus. Returns a function
 * that cancels this.
 */
export function focusUncovered(field: HTMLElement | null): () => void {
    const observer = new MutationObserver(() => {
        observer.disconnect();
        focusForTyping(field);
    });
    const stop = afterFrame(() => {
        const coveredScreen = field?.closest('[inert]');
        if (coveredScreen) {
            observer.observe(coveredScreen, {attributeFilter: ['inert']});
        } else {
            focusForTyping(field);
        }
    });
    return () => {
        stop();
        observer.disconnect();
    };
}
