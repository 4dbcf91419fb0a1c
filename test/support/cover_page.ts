import type {Page} from 'playwright-core';

/**
 * Simulates the on-screen keyboard of Safari, which covers the page instead of shrinking it. Safari also moves the page,
 * so that the keyboard doesn't cover the caret. The arguments say which part of the page stays visible.
 */
export const coverPage = (page: Page, offsetTop: number, height: number): Promise<void> =>
    page.evaluate(
        view => {
            for (const [name, value] of Object.entries(view)) {
                Object.defineProperty(visualViewport, name, {value, configurable: true});
            }
            visualViewport?.dispatchEvent(new Event('resize'));
        },
        {offsetTop, height},
    );
