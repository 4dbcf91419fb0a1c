import type {Page} from 'playwright-core';

/** Opens the drawer with the channels and teams, without waiting for it. */
export const openDrawer = (page: Page): Promise<void> => page.getByRole('button', {name: 'Channels and teams'}).click();

/** Waits until the channel with that name is open. */
export const waitForChannel = (page: Page, name: string): Promise<void> =>
    page.locator('[data-screen=Channel] h1', {hasText: name}).waitFor();
