import type {BrowserContextOptions, Page} from 'playwright-core';
import {afterAll, afterEach, expect, inject} from 'vitest';
import {PASSWORD} from '../../server/sample/small';
import {launchChromium} from './chromium';
import {PHONE} from './phone';
import {serveApp} from './serve_app';

/*
 * Starts the built app with a chat server, for end-to-end tests:
 *
 *     const app = await startApp();
 *
 *     test('…', async () => {
 *         const page = await app.signIn('ada');
 *         await page.getByText('…').click();
 *     });
 *
 * Each page is a separate device. A test fails if the app has logged an error, unless the test removes it from `app.errors`.
 */

/** The browser's messages about failed requests, which tests cause on purpose, and about its missing push service. */
const BROWSER_MESSAGE =
    /^(Failed to load resource|WebSocket connection to|Chrome currently does not support the Push API)/;

/**
 * Starts the built app with a chat server and a browser for the tests of one file. After each test, it closes all pages, and
 * fails if the app has logged an error. `files` is the folder of a copy, for a test that changes the built files.
 */
export async function startApp(files?: string) {
    const server = await serveApp(files);
    const browser = await launchChromium(inject('chromium'));
    const errors: string[] = [];

    async function open(device: BrowserContextOptions = {}): Promise<Page> {
        const context = await browser.newContext({baseURL: server.url, ...PHONE, ...device});
        context.setDefaultTimeout(25_000);
        context.on('weberror', error => errors.push(String(error.error().stack)));
        context.on('console', message => {
            if (message.type() === 'error' && !BROWSER_MESSAGE.test(message.text())) {
                errors.push(message.text());
            }
        });
        const page = await context.newPage();
        await page.goto('/');
        return page;
    }

    afterEach(async () => {
        await Promise.all(browser.contexts().map(context => context.close()));
        // Ends the failures that the test has asked for.
        server.controls.clearFaults();
        expect(errors.splice(0)).toEqual([]);
    });
    afterAll(async () => {
        await browser.close();
        await server.close();
    });

    /** Signs in on the login form, and waits until a channel is open. */
    async function enter(page: Page, username: string): Promise<void> {
        // The login form of the last user may still be visible during its closing animation.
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
        /** Opens a new device, and signs in a user of the small chat. */
        async signIn(username: string, device?: BrowserContextOptions): Promise<Page> {
            const page = await open(device);
            await enter(page, username);
            return page;
        },
    };
}
