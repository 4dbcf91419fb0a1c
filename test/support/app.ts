import type {BrowserContextOptions, Page} from 'playwright-core';
import {afterAll, afterEach, expect, inject} from 'vitest';
import {PASSWORD} from '../../server/sample/small';
import {launchChromium} from './chromium';
import {PUBLIC_URL, startHttpsProxy} from './https_proxy';
import {PHONE} from './phone';
import {type ServeOptions, serveApp} from './serve_app';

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

/**
 * The browser's messages about failed requests, which tests cause on purpose, its missing push service, and the touches that
 * playwright tries out.
 */
const BROWSER_MESSAGE =
    /^(Failed to load resource|WebSocket connection to|Chrome currently does not support the Push API|Ignored attempt to cancel a touchstart)/;

interface Options extends Omit<ServeOptions, 'publicUrl'> {
    /** "block" saves a third of the processor time of signing in, for tests that need no service worker. */
    serviceWorkers?: BrowserContextOptions['serviceWorkers'];
}

async function startBrowser() {
    const proxy = await startHttpsProxy();
    return {proxy, browser: await launchChromium(inject('chromium'), proxy.switches)};
}

/** All test files of a process share one browser, which ends with the process. Starting one takes over a second. */
let shared: ReturnType<typeof startBrowser> | undefined;

/**
 * Starts the built app with a chat server for the tests of one file, and opens it in a browser behind an https proxy. After
 * each test, it closes all pages, and fails if the app has logged an error.
 */
export async function startApp({serviceWorkers, ...options}: Options = {}) {
    const server = await serveApp({...options, publicUrl: PUBLIC_URL});
    shared ??= startBrowser();
    const {proxy, browser} = await shared;
    proxy.forwardTo(server.url);
    const errors: string[] = [];

    async function open(device: BrowserContextOptions = {}): Promise<Page> {
        const context = await browser.newContext({baseURL: PUBLIC_URL, serviceWorkers, ...PHONE, ...device});
        context.setDefaultTimeout(25_000);
        context.on('weberror', webError => {
            const {stack, message} = webError.error();
            // Errors that the browser itself throws have no stack.
            errors.push(stack || message);
        });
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
    afterAll(server.close);

    async function submitLogin(page: Page, username: string): Promise<void> {
        // The login form of the last user may still be visible during its closing animation.
        const form = page.locator('.nav-layer:not([data-leaving])');
        await form.locator('[name=username]').fill(username);
        await form.locator('[name=password]').fill(PASSWORD);
        await page.keyboard.press('Enter');
    }

    /** Signs in on the login form, and waits for the main screen, or the page for users without a team. */
    async function enter(page: Page, username: string): Promise<void> {
        await submitLogin(page, username);
        await page.locator('[data-screen=Channel], [data-screen=SelectTeam]').first().waitFor({state: 'attached'});
    }

    return {
        ...server,
        url: PUBLIC_URL,
        /** Other browsers need these switches to open the URL. */
        switches: proxy.switches,
        errors,
        open,
        /** Signs in on the login form, for pages that the app then leaves for another one. */
        submitLogin,
        enter,
        /** Opens a new device, and signs in a user of the small chat. */
        async signIn(username: string, device?: BrowserContextOptions): Promise<Page> {
            const page = await open(device);
            await enter(page, username);
            return page;
        },
    };
}
