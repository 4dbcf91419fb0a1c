import {cp, mkdtemp, readdir, readFile, rm, writeFile} from 'node:fs/promises';
import {tmpdir} from 'node:os';
import {join} from 'node:path';
import {chromium, type Page} from 'playwright-core';
import {build} from 'vite';
import {afterAll, expect, inject, onTestFinished, test, vi} from 'vitest';
import {getUserByUsername, updateUser} from '../server/chat/rules/users/users';
import {keepOldFiles} from '../vite/keep_old_files';
import {startApp} from './support/app';
import {startCall} from './support/calls';
import {openScreen} from './support/open_screen';
import {showPage} from './support/show_page';

const files = await mkdtemp(join(tmpdir(), 'app-'));
await cp('build', files, {recursive: true});
const app = await startApp({files});
afterAll(() => rm(files, {recursive: true}));

const replaceInFile = async (file: string, from: RegExp, to: string) => {
    const path = join(files, file);
    await writeFile(path, (await readFile(path, 'utf8')).replace(from, to));
};

/** Replaces the build by one whose hashed files have other names. `digit` identifies it. */
async function upgrade(digit: string): Promise<void> {
    const folder = join(files, 'assets');
    const rename = (text: string) => text.replace(/(-[\w-]{8,})\.(js|css)\b/g, `$1${digit}.$2`);
    for (const name of await readdir(folder)) {
        if (/\.(js|css)$/.test(name)) {
            await writeFile(join(folder, rename(name)), rename(await readFile(join(folder, name), 'utf8')));
        }
        await rm(join(folder, name));
    }
    for (const name of ['index.html', 'service_worker.js']) {
        // In one step, because the browser can look for a new service worker at any time.
        const text = rename(await readFile(join(files, name), 'utf8'));
        await writeFile(join(files, name), text.replace(/"[\da-f]{16}"/, `"${digit.repeat(16)}"`));
    }
}

async function readInstallation() {
    const {installing, waiting, active} = await navigator.serviceWorker.ready;
    return {caches: await caches.keys(), workers: [installing?.state, waiting?.state, active?.state]};
}

/** Waits until the service worker of the build is the only one, and its files are cached. */
async function waitForBuild(page: Page, build: string): Promise<void> {
    const devtools = await page.context().newCDPSession(page);
    await devtools.send('ServiceWorker.enable');
    const read = async () => {
        const installation = await page.evaluate(readInstallation);
        const [, waiting] = installation.workers;
        if (waiting) {
            // A request of the page can restart the old service worker. Under playwright, Chromium then keeps it running for
            // five minutes, and the new one waits.
            await devtools.send('ServiceWorker.stopAllWorkers');
        }
        return installation;
    };
    await expect.poll(read).toEqual({
        caches: expect.arrayContaining([`corvantis-app ${build}`]),
        workers: [undefined, undefined, 'activated'],
    });
}

test('a page that is open during upgrades opens every screen and joins a call', async () => {
    const page = await app.signIn('ada', {permissions: ['microphone']});
    await page.waitForFunction(() => navigator.serviceWorker.controller);
    for (const digit of ['a', 'b']) {
        // The app looks for a new build when it starts. Until that ends, the browser starts no second search, which would
        // find the upgrade.
        await page.evaluate(async () => void (await (await navigator.serviceWorker.ready).update()));
        await upgrade(digit);
        await showPage(page, 'visible');
        await waitForBuild(page, digit.repeat(16));
    }
    await startCall(page);
    await openScreen(page, 'About');
});

test('a page whose files are gone reloads after the call, and keeps the draft', async () => {
    const page = await app.signIn('ada', {permissions: ['microphone'], serviceWorkers: 'block'});
    await startCall(page);
    await page.getByRole('textbox').fill('Half a sen');
    await openScreen(page, 'Settings');
    await upgrade('c');
    const reloads = vi.fn();
    page.on('domcontentloaded', reloads);
    await page.getByText('About').click();
    // The app loads the file several times, and each time checks whether there is a new build.
    for (const _ of 'abc') {
        await page.waitForResponse(`${app.url}/`);
    }
    expect(reloads).not.toHaveBeenCalled();
    app.controls.dropSockets('ada');
    await expect.poll(() => page.getByRole('textbox').inputValue()).toBe('Half a sen');
    await page.getByRole('textbox').focus();
    await openScreen(page, 'About');
    app.errors.splice(0);
});

test('a build keeps the files of the last builds', async () => {
    const root = await mkdtemp(join(tmpdir(), 'builds-'));
    onTestFinished(() => rm(root, {recursive: true}));
    const assets = join(root, 'dist/assets');
    const names: string[] = [];
    for (const content of 'abcdeff') {
        await writeFile(join(root, 'index.html'), '<script type="module" src="/app.js"></script>');
        await writeFile(join(root, 'app.js'), `console.log('${content}')`);
        await build({root, configFile: false, logLevel: 'error', plugins: [keepOldFiles], build: {emptyOutDir: false}});
        names.push(...(await readdir(assets)).filter(name => !names.includes(name)));
    }
    expect((await readdir(assets)).sort()).toEqual(names.slice(1).sort());
});

test('opens without a network, and updates to a new build at the next start', async () => {
    // Translations are not cached on installation, only when they are used.
    updateUser(app.chat, getUserByUsername(app.chat, 'ada'), {locale: 'en-AU'});
    const page = await app.signIn('ada');
    await page.locator('h1', {hasText: 'Town Square'}).waitFor();
    await page.evaluate(() => navigator.serviceWorker.ready);

    await page.context().setOffline(true);
    await page.reload();
    await page.locator('h1', {hasText: 'Town Square'}).waitFor();
    await page.getByRole('button', {name: 'More Options'}).click();
    await page.getByText('Log out').waitFor();
    await page.context().setOffline(false);

    await replaceInFile('index.html', /<title>.*<\/title>/, '<title>Next build</title>');
    await replaceInFile('service_worker.js', /"[\da-f]{16}"/, '"next"');
    // The app's requests can keep the old service worker running, so this page sends none.
    await page.goto(`${app.url}/callback.js`);
    await page.evaluate(async () => (await navigator.serviceWorker.ready).update());
    await waitForBuild(page, 'next');
    await page.goto(app.url);
    expect(await page.title()).toBe('Next build');
});

test('the installed app keeps its data on a full device, and opens a share or a link that arrives', async () => {
    const args = ['--enable-devtools-pwa-handler', ...app.switches];
    const context = await chromium.launchPersistentContext('', {executablePath: inject('chromium'), args});
    onTestFinished(() => context.close());
    const page = await context.newPage();
    const devtools = await context.newCDPSession(page);
    const manifestId = `${app.url}/`;
    await page.goto(manifestId);
    // Moves the page into a window of the app.
    await devtools.send('PWA.install', {manifestId, installUrlOrBundleUrl: manifestId});
    await devtools.send('PWA.launch', {manifestId, url: `${app.url}/share.html`});
    await page.waitForURL(/share\.html/);

    // Without a screen, Chromium doesn't know that the window is one of the app.
    await page.addInitScript(() => {
        const match = matchMedia;
        globalThis.matchMedia = query => match(query === '(display-mode: standalone)' ? 'all' : query);
    });
    await page.goto(manifestId);
    await expect.poll(() => page.evaluate(() => navigator.storage.persisted())).toBe(true);

    // Its icon shows the open app again. A reload would end a call.
    await page.evaluate(() => Object.assign(window, {isSamePage: true}));
    // The app leaves this address at once.
    const isPressed = page.waitForURL(`${manifestId}#`);
    await devtools.send('PWA.launch', {manifestId});
    await isPressed;
    expect(await page.evaluate(() => 'isSamePage' in window)).toBe(true);
});
