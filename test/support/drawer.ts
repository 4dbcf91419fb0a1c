import type {Locator, Page} from 'playwright-core';

/**
 * Waits until a part of the sidebar has stopped moving: a click that misses a moving button scrolls the button to the edge,
 * which leads to the teams.
 */
export const waitForAnimations = (part: Locator, options?: GetAnimationsOptions): Promise<unknown> =>
    part.evaluate(
        (element, chosen) => Promise.allSettled(element.getAnimations(chosen).map(({finished}) => finished)),
        options,
    );

/** Opens the drawer with the channels and teams. */
export async function openDrawer(page: Page): Promise<void> {
    await page.getByRole('button', {name: 'Channels and teams'}).click();
    await waitForAnimations(page.locator('.nav-menu[data-side=left][data-open] > .nav-menu-panel'));
}

/** Waits until the channel with that name is open. */
export const waitForChannel = (page: Page, name: string): Promise<void> =>
    page.locator('[data-screen=Channel] h1', {hasText: name}).waitFor();

export async function openChannel(page: Page, name: string): Promise<void> {
    await openDrawer(page);
    await page.getByRole('navigation').getByText(name, {exact: true}).click();
    await waitForChannel(page, name);
}
