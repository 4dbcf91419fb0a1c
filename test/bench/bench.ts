import {mkdtemp, rm} from 'node:fs/promises';
import {tmpdir} from 'node:os';
import {join} from 'node:path';
import {type BrowserContextOptions, chromium, type Page} from 'playwright-core';
import {build} from 'vite';
import {PASSWORD} from '../../server/sample/small';
import {CALL_SWITCHES, getChromiumPath} from '../support/chromium';
import {PHONE} from '../support/phone';
import {serveApp} from '../support/serve_app';
import {addCrowd} from './crowd';
import {MainThread} from './main_thread';
import {measureSlowdown} from './phone_speed';

export type Bench = Awaited<ReturnType<typeof openBench>>;

export interface Device {
    page: Page;
    mainThread: MainThread;
}

/**
 * Builds the app, and starts it with a chat server that has 5,000 users and 170 channels, and a browser as slow as a
 * phone. The measurements share the result, which `close` ends.
 */
export async function openBench() {
    const files = await mkdtemp(join(tmpdir(), 'bench-'));
    await build({logLevel: 'warn', build: {outDir: files}});
    const server = await serveApp({files});
    const crowd = addCrowd(server.chat);
    const browser = await chromium.launch({executablePath: getChromiumPath(), args: CALL_SWITCHES});
    const emptyPage = await browser.newPage();

    /** Opens a new device. `slowdown: 1` makes it fast, to prepare it for a measurement. */
    async function open(options: BrowserContextOptions & {slowdown?: number} = {}): Promise<Device> {
        const {slowdown = await measureSlowdown(emptyPage), ...device} = options;
        const context = await browser.newContext({baseURL: server.url, ...PHONE, ...device});
        context.setDefaultTimeout(120_000);
        const page = await context.newPage();
        const mainThread = await MainThread.of(page);
        await mainThread.slowDown(slowdown);
        return {page, mainThread};
    }

    /** Signs in, and waits for the main screen. */
    async function enter(page: Page, username: string): Promise<void> {
        await page.goto('/');
        await page.locator('[name=username]').fill(username);
        await page.locator('[name=password]').fill(PASSWORD);
        // After a key, the app would focus the text box in each channel, as for users of a physical keyboard.
        await page.getByRole('button', {name: 'Sign in'}).tap();
        await page.locator('[data-screen=Channel]').getByText('Town Square').first().waitFor();
    }

    let adasDevice: Promise<Device> | undefined;
    async function signInAda(): Promise<Device> {
        const ada = await open({slowdown: 1});
        await enter(ada.page, 'ada');
        crowd.publishUsers();
        await ada.mainThread.settle();
        return ada;
    }

    return {
        ...server,
        ...crowd,
        open,
        enter,
        /** Returns Ada's device, which has stored all users and channels. All measurements share it. */
        async ada(): Promise<Device> {
            adasDevice ??= signInAda();
            const ada = await adasDevice;
            await ada.mainThread.slowDown(await measureSlowdown(emptyPage));
            return ada;
        },
        async close() {
            await browser.close();
            await server.close();
            await rm(files, {recursive: true});
        },
    };
}
