import type {Request} from 'playwright-core';
import {expect, test} from 'vitest';
import {PASSWORD} from '../server/sample/small';
import {startApp} from './support/app';

const app = await startApp();

/** Returns the compressed size of scripts in bytes. */
async function getTotalBytes(scripts: Request[]): Promise<number> {
    const sizes = await Promise.all(scripts.map(script => script.sizes()));
    return sizes.reduce((sum, {responseBodySize}) => sum + responseBodySize, 0);
}

test('loads less than 150 kB of scripts for the login form, 260 kB for the first channel, and other screens later', async () => {
    const page = await app.open({serviceWorkers: 'block'});
    // Ends the first visit, which may still be loading other screens.
    await page.goto('about:blank');
    const username = page.locator('[name=username]');
    const channelName = page.locator('h1', {hasText: 'Town Square'});
    const beforeForm: Request[] = [];
    const beforeChannel: Request[] = [];
    // Intercepting requests also disables the browser's cache.
    await page.route('**/*.js', async route => {
        const script = route.request();
        if (!(await username.count())) {
            beforeForm.push(script);
        }
        if (!(await channelName.count())) {
            beforeChannel.push(script);
        }
        await route.continue();
    });

    await page.goto('/');
    await username.fill('ada');
    expect(await getTotalBytes(beforeForm)).toBeGreaterThan(50_000);
    expect(await getTotalBytes(beforeForm)).toBeLessThan(150_000);

    await page.locator('[name=password]').fill(PASSWORD);
    const otherScreen = page.waitForRequest('**/channel_info-*.js');
    await page.keyboard.press('Enter');
    await channelName.waitFor();
    expect(await getTotalBytes(beforeChannel)).toBeLessThan(260_000);
    await otherScreen;
    // More screens load until the page closes.
    await page.unrouteAll({behavior: 'ignoreErrors'});
    // Safari lays out no new elements while a further style sheet loads.
    expect(await page.locator('link[rel=stylesheet]').count()).toBe(1);
});

test('starts although the connection was lost while the first visit loaded the app', async () => {
    const page = await app.open({serviceWorkers: 'block'});
    const files = '**/assets/start-*.js';
    await page.route(files, route => route.abort());
    await page.reload();
    await page.unroute(files);
    await page.locator('[name=username]').waitFor();
});
