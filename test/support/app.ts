import type {BrowserContextOptions, Page} from 'playwright-core';
import {afterAll, afterEach, expect, inject} from 'vitest';
import {PASSWORD} from '../../server/sample/small';
import {launchChromium} from './chromium';
import {PHONE} from './phone';
import {serveApp} from './serve_app';
import {keepTriesApart} from './tries';

/*
 * What end-to-end tests need: the app as users get it, in front of a chat server of its own.
 *
 *     const app = await startApp();
 *
 *     test('…', async () => {
 *         const page = await app.signIn('ada');
 *         await page.getByText('…').click();
 *     });
 *
 * Each page is a device of its own. A test fails when the app reports an error that is not taken out of `app.errors`.
 */

/** The browser's own notes about a server that refuses or is out of reach: tests ask for those. */
const FAILED_REQUEST = /^(Failed to load resource|WebSocket connection to)/;

/** A test that changes the built files gives the folder of a copy. */
export async function startApp(files?: string) {
    const server = await serveApp(files);
    keepTriesApart(server);
    const browser = await launchChromium(inject('chromium'));
    const errors: string[] = [];

    async function open(device: BrowserContextOptions = {}): Promise<Page> {
        const context = await browser.newContext({baseURL: server.url, ...PHONE, ...device});
        context.setDefaultTimeout(25_000);
        context.on('weberror', error => errors.push(String(error.error().stack)));
        context.on('console', message => {
            if (message.type() === 'error' && !FAILED_REQUEST.test(message.text())) {
                errors.push(message.text());
            }
        });
        const page = await context.newPage();
        await page.goto('/');
        return page;
    }

    afterEach(async () => {
        await Promise.all(browser.contexts().map(context => context.close()));
        expect(errors.splice(0)).toEqual([]);
    });
    afterAll(async () => {
        await browser.close();
        await server.close();
    });

    /** Signs in a user of the small content. */
    async function enter(page: Page, username: string): Promise<void> {
        // The form that the last user has left may still be on its way out.
        const form = page.locator('.nav-layer:not([data-leaving])');
        await form.locator('[name=username]').fill(username);
        await form.locator('[name=password]').fill(PASSWORD);
        await page.keyboard.press('Enter');
        await page.locator('[data-screen=Channel]').waitFor();
    }

    return {
        ...server,
        errors,
        open,
        enter,
        /** A device on which a user of the small content has just signed in. */
        async signIn(username: string, device?: BrowserContextOptions): Promise<Page> {
            const page = await open(device);
            await enter(page, username);
            return page;
        },
    };
}
