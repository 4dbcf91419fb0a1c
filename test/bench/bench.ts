import {mkdtemp, rm} from 'node:fs/promises';
import {tmpdir} from 'node:os';
import {join} from 'node:path';
import {type BrowserContextOptions, chromium, type Page} from 'playwright-core';
import {build} from 'vite';
import {PASSWORD} from '../../server/sample/small';
import {CALL_SWITCHES, chromiumPath} from '../support/chromium';
import {PHONE} from '../support/phone';
import {serveApp} from '../support/serve_app';
import {addCrowd} from './crowd';
import {MainThread} from './main_thread';

/** A phone's processor, as seen from a desk. */
const SLOWDOWN = 4;

export type Bench = Awaited<ReturnType<typeof openBench>>;

export interface Device {
    page: Page;
    mainThread: MainThread;
}

/** The app as it was just built, in front of a chat server with 5,000 people and 170 channels, and slow phones. */
export async function openBench() {
    const files = await mkdtemp(join(tmpdir(), 'bench-'));
    await build({logLevel: 'warn', build: {outDir: files}});
    const server = await serveApp(files);
    const crowd = addCrowd(server.chat);
    const browser = await chromium.launch({executablePath: chromiumPath(), args: CALL_SWITCHES});

    /** A new device. It is slow from the start, unless somebody has to prepare it first. */
    async function open(options: BrowserContextOptions & {slowdown?: number} = {}): Promise<Device> {
        const {slowdown = SLOWDOWN, ...device} = options;
        const context = await browser.newContext({baseURL: server.url, ...PHONE, ...device});
        context.setDefaultTimeout(120_000);
        const page = await context.newPage();
        const mainThread = await MainThread.of(page);
        await mainThread.slowDown(slowdown);
        return {page, mainThread};
    }

    async function enter(page: Page, username: string): Promise<void> {
        await page.goto('/');
        await page.locator('[name=username]').fill(username);
        await page.locator('[name=password]').fill(PASSWORD);
        await page.keyboard.press('Enter');
        await page.locator('[data-screen=Channel]').getByText('Town Square').first().waitFor();
    }

    let adas: Promise<Device> | undefined;
    async function signInAda(): Promise<Device> {
        const ada = await open({slowdown: 1});
        await enter(ada.page, 'ada');
        crowd.introduce();
        await ada.mainThread.settle();
        await ada.mainThread.slowDown(SLOWDOWN);
        return ada;
    }

    return {
        ...server,
        ...crowd,
        open,
        enter,
        /** Ada's phone, which has stored everybody and every channel. All measurements share it. */
        ada: () => (adas ??= signInAda()),
        async close() {
            await browser.close();
            await server.close();
            await rm(files, {recursive: true});
        },
    };
}
