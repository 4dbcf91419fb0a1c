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
