import {readFile} from 'node:fs/promises';
import type {Page} from 'playwright-core';

export const PICTURE = {
    name: 'lake.png',
    mimeType: 'image/png',
    buffer: await readFile('dist/assets/icons/icon-192.png'),
};

/**
 * Sends the form that the phone sends when the user picks this app in another one. Like many apps, it repeats the start of
 * the text in the title.
 */
export async function share(page: Page, text: string, ...files: Array<typeof PICTURE>): Promise<void> {
    await page.evaluate(async value => {
        await navigator.serviceWorker.ready;
        const form = document.createElement('form');
        Object.assign(form, {method: 'post', enctype: 'multipart/form-data', action: '/share.html'});
        const title = Object.assign(document.createElement('input'), {name: 'title', value: value.split(' ')[0]});
        const field = Object.assign(document.createElement('input'), {name: 'text', value});
        const input = Object.assign(document.createElement('input'), {name: 'files', type: 'file', multiple: true});
        form.append(title, field, input);
        document.body.append(form);
    }, text);
    await page.locator('input[name=files]').setInputFiles(files);
    await page.evaluate(() => document.querySelector<HTMLFormElement>('form[action$="/share.html"]')?.submit());
    await page.waitForURL(/share\.html/);
}
