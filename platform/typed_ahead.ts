import {afterFrame} from './frames';

/*
 * Keeps what the user types while another conversation opens, and puts it into the text box of that conversation.
 */

/** The field of a screen that gets the keys which are pressed elsewhere on it. */
const TEXT_BOX = '[data-text-box]';

/** A hidden field that gets the keys until the text box of the chosen conversation appears. It is on the page only then. */
let standIn: HTMLTextAreaElement | undefined;
/** The text box from before that choice, for which the text in `standIn` is not meant. */
let oldTextBox: HTMLElement | undefined;
/** The request that ends in opening the chosen conversation. */
let currentOpening: Promise<unknown> | undefined;

/** Returns the text box of the open screen. */
const findOpenTextBox = () =>
    [...document.querySelectorAll<HTMLElement>(TEXT_BOX)].findLast(box => !box.closest('[data-inactive]'));

/** Returns the field for keys that are pressed outside of text fields. */
export function findTextBox(): HTMLElement | undefined {
    const open = currentOpening ? undefined : findOpenTextBox();
    return open ?? (standIn?.isConnected ? standIn : undefined);
}

/** Drops what was typed ahead. Call this if the opened conversation has no text box. */
export const forgetTypedAhead = (): void => standIn?.remove();

/**
 * Call this when the user has chosen a conversation or screen whose text box is not there yet, or closes what covers a text
 * box. What is typed until that appears goes into it. While `opening` runs, the current conversation's text box gets no keys.
 */
export async function letTypeAhead(opening?: Promise<unknown>): Promise<void> {
    if (!standIn) {
        return;
    }
    oldTextBox = findOpenTextBox();
    currentOpening = opening;
    if (!standIn.isConnected) {
        standIn.value = '';
        document.body.append(standIn);
    }
    if (opening) {
        oldTextBox?.blur();
        await opening.catch(() => undefined);
        // By then, what has opened is on the page. This can also be a linked message, or a channel without a text box.
        afterFrame(() => {
            if (opening !== currentOpening) {
                return;
            }
            currentOpening = undefined;
            if (!findOpenTextBox()) {
                forgetTypedAhead();
            }
        });
    }
}

/**
 * Call this after `letTypeAhead` if a tap opens a screen whose text box gets the focus. Safari brings up the keyboard only
 * for a field that gets the focus during the tap, when that screen isn't rendered yet.
 */
export function openKeyboardForNextScreen(): void {
    const opensAtAnyTime = 'virtualKeyboard' in navigator;
    if (!opensAtAnyTime && matchMedia('(pointer: coarse)').matches) {
        standIn?.focus({preventScroll: true});
    }
}

export const isTypingAhead = (): boolean => standIn !== undefined && document.activeElement === standIn;

/** Moves the focus from the hidden field to the text box, if that has appeared by now. */
export const endTypingAhead = (): void => findTextBox()?.focus({preventScroll: true});

/** Moves what was typed ahead into the new text box. Drops it if the focus goes elsewhere. */
function moveTypedText({target, relatedTarget}: FocusEvent): void {
    const focused = target as Element;
    const isTextBox = focused.matches(TEXT_BOX);
    const isNewTextBox = isTextBox && focused !== oldTextBox;
    if (isNewTextBox) {
        // The user may have chosen another conversation since.
        currentOpening = undefined;
    }
    if (standIn?.isConnected && (isTextBox || relatedTarget === standIn)) {
        standIn.remove();
        // A double Enter may have chosen the conversation.
        const typed = standIn.value.replace(/^\n+/, '');
        // Even an empty text would replace a selected one.
        if (isNewTextBox && typed) {
            // Safari moves the caret into the field only after this event.
            const field = focused as HTMLTextAreaElement;
            field.setSelectionRange(field.selectionStart, field.selectionEnd);
            document.execCommand('insertText', false, typed);
        }
    }
}

/** Creates the hidden field. */
export function watchTypedAhead(): void {
    standIn = document.createElement('textarea');
    standIn.ariaHidden = 'true';
    standIn.tabIndex = -1;
    // Safari zooms in on smaller letters.
    standIn.style.cssText = 'position: fixed; top: 0; opacity: 0; pointer-events: none; font-size: 16px';
    window.addEventListener('pointerdown', forgetTypedAhead, true);
    window.addEventListener('focusin', moveTypedText, true);
}
