const hasFieldSizing = globalThis.CSS?.supports('field-sizing', 'content');

/**
 * Makes a text area as high as its text. Call it after each change of the text. Does nothing in browsers with the CSS
 * property `field-sizing`, which do that themselves.
 */
export function fitHeight(area: HTMLTextAreaElement | null): void {
    if (area && !hasFieldSizing) {
        area.style.height = 'auto';
        const borders = area.offsetHeight - area.clientHeight;
        area.style.height = `${area.scrollHeight + borders}px`;
    }
}

/** Scrolls a text area to its caret if that is outside the visible part, as browsers do when the user types. */
export function showCaret(area: HTMLTextAreaElement): void {
    const textBeforeCaret = area.cloneNode() as HTMLTextAreaElement;
    textBeforeCaret.value = area.value.slice(0, area.selectionEnd);
    textBeforeCaret.style.cssText = `position: absolute; width: ${area.offsetWidth}px; height: 0; padding-bottom: 0`;
    area.after(textBeforeCaret);
    const caretBottom = textBeforeCaret.scrollHeight;
    textBeforeCaret.remove();
    // Browsers leave the space above the letters out of view.
    const caretTop = caretBottom - Number.parseFloat(getComputedStyle(area).fontSize);
    if (caretTop < area.scrollTop || caretBottom > area.scrollTop + area.clientHeight) {
        area.scrollTop = caretBottom - area.clientHeight / 2;
    }
}

/**
 * Keeps the caret of the focused text area visible when the window is resized or the on-screen keyboard opens. Browsers
 * keep another part of a long text visible then.
 */
export function followCaret(): void {
    let focused: HTMLTextAreaElement;
    let width = 0;
    let height = 0;
    const resizing = new ResizeObserver(() => {
        const {offsetWidth, offsetHeight} = focused;
        // The first call reports the size at the focus. When the area gets higher, as with a new line or without the
        // keyboard, the user may be reading another part.
        if (width && (offsetWidth !== width || offsetHeight < height)) {
            showCaret(focused);
        }
        [width, height] = [offsetWidth, offsetHeight];
    });
    document.addEventListener('focusin', ({target}) => {
        resizing.disconnect();
        if (target instanceof HTMLTextAreaElement) {
            focused = target;
            width = 0;
            resizing.observe(target);
        }
    });
}

const isInWord = (letter = ' ') => /\S/.test(letter);

/**
 * Changes the text of the focused field as if the user had typed it, so that the browser can undo the change. After a new
 * `value`, Chromium would redo older changes in wrong places. It replaces whole words, because an input method would
 * otherwise go on with a word that it has begun.
 */
export function replaceText(field: HTMLInputElement | HTMLTextAreaElement, text: string): void {
    const {value} = field;
    let start = 0;
    while (start < value.length && value[start] === text[start]) {
        start++;
    }
    while (isInWord(value[start - 1])) {
        start--;
    }
    let kept = 0;
    while (kept < Math.min(value.length, text.length) - start && value.at(-1 - kept) === text.at(-1 - kept)) {
        kept++;
    }
    while (kept > 0 && isInWord(value.at(-kept))) {
        kept--;
    }
    field.setSelectionRange(start, value.length - kept);
    document.execCommand('insertText', false, text.slice(start, text.length - kept));
    if (field.value !== text) {
        // The browser has refused the command, or shortened the text.
        field.value = text;
    }
    if (field instanceof HTMLTextAreaElement) {
        // Browsers scroll to the caret only after changes by the user.
        showCaret(field);
    }
}
