import type {Page} from 'playwright-core';

/**
 * Waits until Back can take this number of steps inside the app. Nobody presses so fast that the browser has no entries for
 * them yet.
 */
export const waitForBackSteps = (page: Page, steps: number) =>
    page.waitForFunction(depth => history.state?.depth === depth, steps);
