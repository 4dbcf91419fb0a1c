import type {Page} from 'playwright-core';
import {expect, test} from 'vitest';
import {startApp} from './support/app';
import {fingersOn} from './support/fingers';

const app = await startApp();

async function command(page: Page, text: string) {
    const box = page.getByTestId('channel.post_draft.post.input');
    await box.fill(text);
    await box.press('Enter');
}

/** What is pressed right after a press counts as the same one. */
const unhurried = {delay: 400};

test('an order goes through an app’s forms, which keep what was entered', async () => {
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
    await page.getByRole('button', {name: 'Today'}).click(unhurried);
    await page.getByText('Between 1 and 500, please.').waitFor();
    await page.getByRole('button', {name: 'Varieties (optional) Cherokee Wax, Blue Lake'}).waitFor();
    await page.getByLabel('Grams').fill('60');
    await page.getByRole('button', {name: 'Today'}).click(unhurried);
    await page.getByRole('switch', {name: 'Yes, this is right'}).check();
    await page.getByRole('button', {name: 'Submit'}).click(unhurried);
    await page.getByText('Ordered: 60 g of beans').waitFor();
});

test('a dialog stays with its content until the integration has taken it', async () => {
    const page = await app.signIn('ben');
    await command(page, '/trial');
    const name = page.getByLabel('Name *');
    await name.fill('crash');
    await page.getByLabel('Crop').click();
    await page.getByRole('checkbox', {name: 'Peppers'}).click();
    await page.getByRole('radio', {name: 'Rain'}).check();
    const submit = page.getByRole('button', {name: 'Submit'});
    await submit.click(unhurried);
    await page.getByRole('alert').getByText('The server failed').waitFor();
    expect(await name.inputValue()).toBe('crash');
    await name.fill('Plot 7');
    await submit.click(unhurried);
    await page.getByText('The garden received:').waitFor();
    await name.waitFor({state: 'detached'});
});

test('an integration hears of a dialog that is left, whichever way', async () => {
    const page = await app.signIn('ada');
    const screen = page.getByTestId('interactive_dialog.screen');
    const news = page.getByText('The garden keeps the plot for somebody else.');
    const ways = {
        button: () => page.getByRole('button', {name: 'Close'}).click(),
        Escape: () => page.keyboard.press('Escape'),
        Back: () => page.goBack(),
        'pulling it down': async () => (await fingersOn(page))([195, 30, 195, 700]),
    };
    for (const [count, leave] of Object.values(ways).entries()) {
        await command(page, '/trial');
        await screen.waitFor();
        await leave();
        await screen.waitFor({state: 'detached'});
        await expect.poll(() => news.count()).toBe(count + 1);
    }
});

test('a plugin’s page is a stranger to the app', async () => {
    const page = await app.signIn('ada');
    await command(page, '/garden map');
    const frame = page.frameLocator('[data-testid="plugin_internal.page"]');
    await frame.getByRole('link', {name: 'have a look'}).click();
    const inner = frame.getByRole('heading', {name: 'Greenhouse 4'});
    await inner.waitFor();
    await expect(inner.evaluate(() => localStorage.length)).rejects.toThrow('SecurityError');
    await expect(inner.evaluate(() => document.cookie)).rejects.toThrow('SecurityError');
    await expect(inner.evaluate(() => parent.document.title)).rejects.toThrow('SecurityError');
});
