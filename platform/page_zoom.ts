/** Whether the user has zoomed into the page with two fingers. One finger then moves the visible part. */
export const isPageZoomed = (): boolean => (globalThis.visualViewport?.scale ?? 1) >= 1.01;

/** Marks the root element while the page is zoomed, for the styles that decide what a finger can move. */
export function markPageZoom(): void {
    visualViewport?.addEventListener('resize', () =>
        document.documentElement.toggleAttribute('data-zoomed', isPageZoomed()),
    );
}
