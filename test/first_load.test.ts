import type {Request} from 'playwright-core';
import {expect, test} from 'vitest';
import {PASSWORD} from '../server/sample/small';
import {startApp} from './support/app';

const app = await startApp();

/** The bytes of script as they were sent, compressed. */
async function sizeOf(scripts: Request[]): Promise<number> {
    const sizes = await Promise.all(scripts.map(script => script.sizes()));
    return sizes.reduce((sum, {responseBodySize}) => sum + responseBodySize, 0);
}

test('a new user waits for little script', async () => {
    const page = await app.open({serviceWorkers: 'block'});
    const username = page.locator('[name=username]');
    const beforeForm: Request[] = [];
    const all: Request[] = [];
    // Nothing comes from the browser's cache while requests are answered here.
    await page.route('**/*.js', async route => {
        const script = route.request();
        all.push(script);
        if (!(await username.count())) {
            beforeForm.push(script);
        }
        await route.continue();
    });

    await page.reload();
    await username.fill('ada');
    expect(await sizeOf(beforeForm)).toBeGreaterThan(50_000);
    expect(await sizeOf(beforeForm)).toBeLessThan(150_000);

    await page.locator('[name=password]').fill(PASSWORD);
    await page.keyboard.press('Enter');
    await page.locator('h1', {hasText: 'Town Square'}).waitFor();
    expect(await sizeOf(all)).toBeLessThan(260_000);
});
