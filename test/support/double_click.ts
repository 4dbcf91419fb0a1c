import type {Locator} from 'playwright-core';

/** Clicks twice. Unlike `dblclick`, doesn't wait for the page in between: on a busy machine, that would be two clicks. */
export async function doubleClick(target: Locator, options?: Parameters<Locator['hover']>[0]): Promise<void> {
    await target.hover(options);
    const page = target.page();
    const click = () => Promise.all([page.mouse.down(), page.mouse.up()]);
    await Promise.all([click(), page.waitForTimeout(100).then(click)]);
}
