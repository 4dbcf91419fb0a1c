const hasFieldSizing = globalThis.CSS?.supports('field-sizing', 'content');

/** Makes a text area as high as its text, in browsers without `field-sizing`. Safari has it since version 26.2. */
export function fitHeight(area: HTMLTextAreaElement | null): void {
    if (area && !hasFieldSizing) {
        area.style.height = 'auto';
        area.style.height = `${area.scrollHeight}px`;
    }
}
