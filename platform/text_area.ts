const hasFieldSizing = globalThis.CSS?.supports('field-sizing', 'content');

/**
 * Makes a text area as high as its text. Browsers with the CSS property `field-sizing` do that without this function.
 */
export function fitHeight(area: HTMLTextAreaElement | null): void {
    if (area && !hasFieldSizing) {
        area.style.height = 'auto';
        area.style.height = `${area.scrollHeight}px`;
    }
}
