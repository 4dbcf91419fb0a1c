/*
 * Checks in a browser how the app works with integrations: the forms of apps, the dialogs that a
 * slash command opens, and the page of a plugin in its frame. Most tests open a form or dialog,
 * fill it in and follow what becomes of the values when it is refused, closed or sent. Answers of
 * the server are held back where the order of events matters. The tests share one app and its
 * chat, but each signs in with its own page.
 */
import type {Page, Route} from 'playwright-core';
import {expect, test} from 'vitest';
import {byName} from '../server/chat/by_name';
import {createPost} from '../server/chat/rules/posts/posts';
import {startApp} from './support/app';
import {openChannel} from './support/drawer';
import {openScreen} from './support/open_screen';
import {createTouch} from './support/touch';

/**
 * Playwright can't intercept requests that a service worker handles. A test below holds one back
 * with `page.route`, so service workers are blocked.
 */
const app = await startApp({serviceWorkers: 'block'});

async function sendCommand(page: Page, text: string) {
    const box = page.getByTestId('channel.post_draft.post.input');
    // `fill` replaces what is in the box, so a draft that was there is not sent along with the
    // command.
    await box.fill(text);
    await box.press('Enter');
}

/** The app ignores a click right after another one in the same place, as the second half of a double click. */
const notDouble = {delay: 300};

test('submits an app’s form in two steps, and keeps the values after an error', async () => {
    const page = await app.signIn('ada');
    await page.getByRole('button', {name: 'Town Square'}).click();
    await page.getByRole('button', {name: 'Order seeds'}).click();
    await page.getByLabel('Crop').click();
    await page.getByRole('checkbox', {name: 'beans'}).click();
    await page.getByLabel('Varieties').click();
    await page.getByRole('checkbox', {name: 'Cherokee Wax'}).click();
    await page.getByRole('checkbox', {name: 'Blue Lake'}).click(notDouble);
    await page.getByRole('checkbox', {name: 'Trionfo Violetto'}).click();
    await page.getByRole('button', {name: 'Done'}).click();
    await page.getByLabel('Grams').fill('600');
    // On a window this small, the form has to scroll, and a field that is too wide would show.
    await page.setViewportSize({width: 320, height: 420});
    // The form is sent with 600 grams, which is over the limit of 500, so the first step is
    // refused. The 60 further down are accepted and lead to the second step.
    await page.getByRole('button', {name: 'Today'}).click(notDouble);
    await page.getByText('Between 1 and 500, please.', {exact: true}).waitFor();
    // The error of the whole form is at the top, and no long choice moves other fields off the screen.
    const form = page.getByTestId('app_form.screen');
    await expect.poll(() => form.evaluate(({scrollTop}) => scrollTop)).toBe(0);
    // The difference is 0 only if nothing sticks out at the side.
    expect(await form.evaluate(({scrollWidth, clientWidth}) => scrollWidth - clientWidth)).toBe(0);
    await page.getByRole('button', {name: 'Varieties (optional) Cherokee Wax, Blue Lake, Trionfo Violetto'}).waitFor();
    await page.getByLabel('Grams').fill('60');
    await page.getByRole('button', {name: 'Today'}).click(notDouble);
    await page.getByRole('switch', {name: 'Yes, this is right'}).check();
    await page.getByRole('button', {name: 'Submit'}).click(notDouble);
    await page.getByRole('article').getByText('Ordered: 60 g of beans').waitFor();
});

test('opens the form of an app in place of the menu of a message', async () => {
    const {id} = byName(app.chat).channel('town-square');
    createPost(app.chat, byName(app.chat).user('ben'), {channel_id: id, message: 'Who has the key?'});
    const page = await app.signIn('ada');
    await page.getByRole('article').filter({hasText: 'Who has the key?'}).press(' ');
    const menu = page.locator('[data-screen=PostOptions]');
    // The channel has a button "Order seeds" too, so this one is looked up in the menu of the
    // message.
    await menu.getByRole('button', {name: 'Order seeds'}).click();
    await page.getByLabel('Crop').waitFor();
    // The menu has to be gone, not just covered by the form.
    await menu.waitFor({state: 'detached'});
});

test('the menu of a message grows when the entries of apps arrive late', async () => {
    const {user, channel} = byName(app.chat);
    createPost(app.chat, user('ben'), {channel_id: channel('planning').id, message: 'Who waters today, @ada?'});
    const page = await app.signIn('ada', {viewport: {width: 390, height: 700}});
    await openScreen(page, 'RecentMentions');
    // The handler passes the route on without answering it, so the request for the entries hangs
    // until `continue` is called below.
    const request = new Promise<Route>(resolve => page.route('**/bindings?*', resolve));
    await page.getByRole('article').filter({hasText: 'Who waters today'}).press(' ');
    const menu = page.locator('[data-screen=PostOptions]');
    // Returns the lower edge of a button. One at 640 with a height of 48 ends at 688, which is
    // still inside the window of 700.
    const getEnd = async (name: string) => {
        const {y = 0, height = 0} = (await menu.getByRole('button', {name}).boundingBox()) ?? {};
        return y + height;
    };
    await expect.poll(() => getEnd('Delete')).toBeLessThanOrEqual(700);
    // Lets the entries arrive only now that the menu has taken its place, so it has to grow to
    // show the new button.
    await (await request).continue();
    await expect.poll(() => getEnd('Order seeds')).toBeLessThanOrEqual(700);
});

test('keeps a dialog open with its values until the integration accepts them', async () => {
    const page = await app.signIn('ben');
    await sendCommand(page, '/trial');
    const name = page.getByLabel('Name *');
    const submit = page.getByRole('button', {name: 'Submit'});
    // Sends the empty dialog, to get the messages about all required fields at once.
    await submit.tap();
    // Screen readers hear it once, with the names, as the focus would open the keyboard.
    await page
        .getByRole('log')
        .getByText(/^Name: .* required\. Crop: .* required\. Water: .* required\.$/)
        .waitFor();
    // The integration fails for this name, and accepts the other one that is filled in later.
    await name.fill('crash');
    await page.getByLabel('Crop').click();
    await page.getByRole('checkbox', {name: 'Peppers'}).click();
    await page.getByRole('button', {name: 'Helper'}).click(notDouble);
    await page.getByRole('checkbox', {name: 'cleo'}).click(notDouble);
    await page.getByRole('button', {name: /Helper.*Cleo Marsh/}).click(notDouble);
    // A choice that isn't required can be taken back, after which the button offers to select
    // again.
    await page.getByRole('button', {name: 'Remove: Cleo Marsh'}).click(notDouble);
    await page.getByRole('button', {name: /Helper.*Select/}).waitFor();
    await page.getByRole('radio', {name: 'Rain'}).check();
    await submit.click(notDouble);
    await page.getByRole('alert').getByText('The server failed').waitFor();
    // The failure has left the dialog open, so only the name has to be changed before the next
    // attempt.
    expect(await name.inputValue()).toBe('crash');
    await name.fill('Plot 7');
    await submit.click(notDouble);
    await page.getByRole('article').getByText('The garden received:').waitFor();
    await name.waitFor({state: 'detached'});
});

test('opens a late dialog only after the sentence that the user has begun meanwhile', async () => {
    const page = await app.signIn('ben');
    const box = page.getByTestId('channel.post_draft.post.input');
    await sendCommand(page, '/trial');
    // The dialog arrives after 0.4 seconds.
    await box.pressSequentially('Cleo, the key is here', {delay: 50});
    // The sentence has 21 characters, which take about a second at 50 milliseconds each. The
    // dialog is therefore ready in the middle of it and has to wait.
    await page.getByLabel('Name *').waitFor();
    await page.goBack();
    // The sentence is complete, so none of the keys went to the dialog.
    expect(await box.inputValue()).toBe('Cleo, the key is here');
});

test('returns the values of a closed dialog until the user sends or discards them, but no password', async () => {
    const page = await app.signIn('ben');
    const open = async () => {
        await sendCommand(page, '/trial');
        // Locators look for their element anew at each use, so the pair from the first call also
        // serves for the dialogs that are opened later.
        return [page.getByLabel('Soil'), page.getByLabel('Gate code')] as const;
    };
    const [soil, code] = await open();
    await soil.fill('Clay, and wet in spring');
    await code.fill('1234');
    await page.getByLabel('Crop').click();
    await page.getByRole('checkbox', {name: 'Peppers'}).click();
    const rain = page.getByRole('radio', {name: 'Rain'});
    await rain.check();
    // Going back keeps the values for the next time, while the button "Close" further down
    // discards them.
    await page.goBack();
    await soil.waitFor({state: 'detached'});
    await open();
    await expect.poll(() => soil.inputValue()).toBe('Clay, and wet in spring');
    await page.getByRole('button', {name: /Crop.*Peppers/}).waitFor();
    expect(await rain.isChecked()).toBe(true);
    expect(await code.inputValue()).toBe('');
    await page.getByRole('button', {name: 'Close'}).click(notDouble);
    await soil.waitFor({state: 'detached'});
    await open();
    // After the values are discarded, the field has the text that the integration suggests.
    expect(await soil.inputValue()).toBe('Sandy, a little sour');
});

test('returns the values of each step of a form, but only in the same channel', async () => {
    const page = await app.signIn('ada');
    const grams = page.getByLabel('Grams');
    const sure = page.getByRole('switch', {name: 'Yes, this is right'});
    const openOrder = async () => {
        await page.getByTestId('channel.nav_bar.title').click(notDouble);
        await page.getByRole('button', {name: 'Order seeds'}).click(notDouble);
        await grams.waitFor();
    };
    await openOrder();
    await grams.fill('60');
    await page.getByLabel('Crop').click();
    await page.getByRole('checkbox', {name: 'beans'}).click();
    // This field appears once a crop is chosen, so the form has been updated before it is sent.
    await page.getByText('Varieties').waitFor();
    await page.getByRole('button', {name: 'Today'}).click(notDouble);
    await sure.check();
    await page.goBack();
    await sure.waitFor({state: 'detached'});

    await openOrder();
    await expect.poll(() => grams.inputValue()).toBe('60');
    await page.getByText('Varieties').waitFor();
    await page.getByRole('button', {name: 'Today'}).click(notDouble);
    // The second step has kept its own value, apart from those of the first.
    await expect.poll(() => sure.isChecked()).toBe(true);
    await page.goBack();
    await sure.waitFor({state: 'detached'});

    await openChannel(page, 'Planning');
    await openOrder();
    // The values belong to Town Square, so the same form is empty in Planning.
    expect(await grams.inputValue()).toBe('');
});

test('shows why a dialog was refused that the user has closed meanwhile', async () => {
    const page = await app.signIn('ben');
    await sendCommand(page, '/trial');
    const name = page.getByLabel('Name *');
    await name.fill('full');
    await page.getByLabel('Crop').click();
    await page.getByRole('checkbox', {name: 'Peppers'}).click();
    await page.getByRole('radio', {name: 'Rain'}).check();
    // Has to be held before the dialog is sent, so that the refusal can't arrive until the user
    // has left.
    app.controls.hold('POST /actions/dialogs/submit');
    await page.getByRole('button', {name: 'Submit'}).click(notDouble);
    await page.goBack();
    await name.waitFor({state: 'detached'});
    app.controls.release('POST /actions/dialogs/submit');
    // The dialog that could have shown the reason is gone, so it appears as an alert.
    await page.getByRole('alertdialog').getByText('All plots of this season are taken.').waitFor();
});

test('notifies the integration when a dialog is closed in any way', async () => {
    const page = await app.signIn('ada');
    const screen = page.getByTestId('interactive_dialog.screen');
    const notices = page.getByRole('article').getByText('The garden keeps the plot for somebody else.');
    const ways = {
        button: () => page.getByRole('button', {name: 'Close'}).click(),
        Escape: () => page.keyboard.press('Escape'),
        Back: () => page.goBack(),
        'pulling it down': async () => (await createTouch(page))([195, 30, 195, 700]),
    };
    // The notices stay in the channel and add up. After the first way there is 1, and after the
    // fourth there are 4, so a way that notifies twice or not at all breaks the count.
    for (const [count, leave] of Object.values(ways).entries()) {
        await sendCommand(page, '/trial');
        // A new screen ignores touches for a moment.
        await screen.tap({trial: true});
        await leave();
        await screen.waitFor({state: 'detached'});
        await expect.poll(() => notices.count()).toBe(count + 1);
    }
});

test('a plugin’s page runs with the user’s session, and stays in its frame', async () => {
    const page = await app.signIn('ada');
    await sendCommand(page, '/garden map');
    const frame = page.frameLocator('[data-testid="plugin_internal.page"]');
    /** Presses a link once its page is loaded. Before that, the app doesn't handle links. */
    const follow = async (name: string) => {
        const link = frame.getByRole('link', {name});
        // If the page has already been loaded, its load event won't come again, so `readyState` is
        // looked at first.
        await link.evaluate(
            () => document.readyState === 'complete' || new Promise(resolve => addEventListener('load', resolve)),
        );
        await link.click();
    };
    await frame.getByText('17 %').waitFor();
    await frame.getByLabel('Greenhouse').fill('2');
    await frame.getByRole('button', {name: 'Show'}).click();
    await frame.getByRole('heading', {name: 'Greenhouse 2'}).waitFor();
    await follow('Back');
    await follow('have a look');
    const inner = frame.getByRole('heading', {name: 'Greenhouse 4'});
    await inner.waitFor();

    // The browser refuses to let the page replace the app, and logs that.
    await inner.evaluate(() => void open('/login', '_top')).catch(() => undefined);
    // `splice(0)` takes the errors out of the list as it reads them, so this expected one isn't
    // left there.
    await expect.poll(() => app.errors.splice(0)).toEqual([expect.stringContaining('Unsafe attempt')]);

    await follow('Back');
    // The route is set on the context, because one set on the page wouldn't apply to the new
    // window that the link opens.
    await page.context().route('https://example.org/**', route => route.fulfill({body: 'Water in the morning.'}));
    // The wait starts before the press, as the window could otherwise open unnoticed.
    const opened = page.waitForEvent('popup');
    await follow('about watering');
    await (await opened).getByText('in the morning').waitFor();
    // These are the app and the new window, so the link has not replaced the app.
    expect(page.context().pages()).toHaveLength(2);
});
