import type {Page} from 'playwright-core';
import {expect, test} from 'vitest';
import {startApp} from './support/app';
import {createTouch} from './support/touch';

const app = await startApp({serviceWorkers: 'block'});

async function sendCommand(page: Page, text: string) {
    const box = page.getByTestId('channel.post_draft.post.input');
    await box.fill(text);
    await box.press('Enter');
}

/** The app ignores a click right after another one, as the second half of a double click. */
const notDouble = {delay: 400};

test('submits an app’s form in two steps, and keeps the values after an error', async () => {
    const page = await app.signIn('ada');
    await page.getByRole('button', {name: 'Town Square'}).click();
    await page.getByRole('button', {name: 'Order seeds'}).click();
    await page.getByLabel('Crop').click();
    await page.getByRole('checkbox', {name: 'beans'}).click();
    await page.getByLabel('Varieties').click();
    await page.getByRole('checkbox', {name: 'Cherokee Wax'}).click();
    await page.getByRole('checkbox', {name: 'Blue Lake'}).click();
    await page.getByRole('button', {name: 'Done'}).click();
    await page.getByLabel('Grams').fill('600');
    await page.getByRole('button', {name: 'Today'}).click(notDouble);
    await page.getByText('Between 1 and 500, please.').waitFor();
    await page.getByRole('button', {name: 'Varieties (optional) Cherokee Wax, Blue Lake'}).waitFor();
    await page.getByLabel('Grams').fill('60');
    await page.getByRole('button', {name: 'Today'}).click(notDouble);
    await page.getByRole('switch', {name: 'Yes, this is right'}).check();
    await page.getByRole('button', {name: 'Submit'}).click(notDouble);
    await page.getByText('Ordered: 60 g of beans').waitFor();
});

test('keeps a dialog open with its values until the integration accepts them', async () => {
    const page = await app.signIn('ben');
    await sendCommand(page, '/trial');
    const name = page.getByLabel('Name *');
    await name.fill('crash');
    await page.getByLabel('Crop').click();
    await page.getByRole('checkbox', {name: 'Peppers'}).click();
    await page.getByRole('radio', {name: 'Rain'}).check();
    const submit = page.getByRole('button', {name: 'Submit'});
    await submit.click(notDouble);
    await page.getByRole('alert').getByText('The server failed').waitFor();
    expect(await name.inputValue()).toBe('crash');
    await name.fill('Plot 7');
    await submit.click(notDouble);
    await page.getByText('The garden received:').waitFor();
    await name.waitFor({state: 'detached'});
});

test('notifies the integration when a dialog is closed in any way', async () => {
    const page = await app.signIn('ada');
    const screen = page.getByTestId('interactive_dialog.screen');
    const notices = page.getByText('The garden keeps the plot for somebody else.');
    const ways = {
        button: () => page.getByRole('button', {name: 'Close'}).click(),
        Escape: () => page.keyboard.press('Escape'),
        Back: () => page.goBack(),
        'pulling it down': async () => (await createTouch(page))([195, 30, 195, 700]),
    };
    for (const [count, leave] of Object.values(ways).entries()) {
        await sendCommand(page, '/trial');
        // A new screen ignores touches for a moment.
        await screen.tap({trial: true});
        await leave();
        await screen.waitFor({state: 'detached'});
        await expect.poll(() => notices.count()).toBe(count + 1);
    }
});

test('a plugin’s page has no access to the app’s storage, cookies and document', async () => {
    const page = await app.signIn('ada');
    await sendCommand(page, '/garden map');
    const frame = page.frameLocator('[data-testid="plugin_internal.page"]');
    await frame.getByRole('link', {name: 'have a look'}).click();
    const inner = frame.getByRole('heading', {name: 'Greenhouse 4'});
    await inner.waitFor();
    await expect(inner.evaluate(() => localStorage.length)).rejects.toThrow('SecurityError');
    await expect(inner.evaluate(() => document.cookie)).rejects.toThrow('SecurityError');
    await expect(inner.evaluate(() => parent.document.title)).rejects.toThrow('SecurityError');
});
