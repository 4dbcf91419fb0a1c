import {cp, mkdtemp, readFile, rm, writeFile} from 'node:fs/promises';
import {tmpdir} from 'node:os';
import {join} from 'node:path';
import {chromium} from 'playwright-core';
import {afterAll, expect, inject, onTestFinished, test} from 'vitest';
import {getUserByUsername, updateUser} from '../server/chat/rules/users/users';
import {startApp} from './support/app';

const files = await mkdtemp(join(tmpdir(), 'app-'));
await cp('build', files, {recursive: true});
const app = await startApp({files});
afterAll(() => rm(files, {recursive: true}));

const replaceInFile = async (file: string, from: RegExp, to: string) => {
    const path = join(files, file);
    await writeFile(path, (await readFile(path, 'utf8')).replace(from, to));
};

async function isNextBuildCached(): Promise<boolean> {
    const isThere = await caches.has('corvantis-app next');
    const {installing, waiting, active} = await navigator.serviceWorker.ready;
    return isThere && !installing && !waiting && active?.state === 'activated';
}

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
    await page.reload();
    await expect.poll(() => page.evaluate(isNextBuildCached)).toBe(true);
    await page.reload();
    expect(await page.title()).toBe('Next build');
});

test('a share or a link that arrives while the installed app is open loads its page there', async () => {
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
});
