import type {Page} from 'playwright-core';

/** Simulates that the app goes to the background, or comes back. */
export const showPage = (page: Page, state: DocumentVisibilityState): Promise<void> =>
    page.evaluate(visibility => {
        Object.defineProperty(document, 'visibilityState', {configurable: true, value: visibility});
        document.dispatchEvent(new Event('visibilitychange'));
    }, state);
