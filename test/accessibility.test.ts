/*
 * Checks in a real browser that the app can be used with a screen reader and a keyboard. Two
 * tables of tests open screens one after another and run axe on them in several themes, collecting
 * the faults as texts so that one failure reports them all. The other tests act as a user while a
 * second user changes the chat directly on the server, and then look at the log region that screen
 * readers announce, or at the element that has the focus. They share one app, whose chat is filled
 * once before the first test.
 */
import axe from 'axe-core';
import type {Locator, Page} from 'playwright-core';
import sharp from 'sharp';
import {beforeAll, expect, test} from 'vitest';
import type {PostRecord} from '@/model/posts/types';
import {THEMES} from '@/model/themes/themes';
import type {Theme} from '@/model/themes/types';
import type {ScreenId} from '@/navigation/screens';
import {themeStyle} from '@/styles/theme';
import {byName} from '../server/chat/by_name';
import {readImageInfo} from '../server/chat/images';
import {leaveChannel} from '../server/chat/rules/channels/channel_members';
import {archiveChannel} from '../server/chat/rules/channels/channels';
import {addFile} from '../server/chat/rules/files';
import {createPost, pinPost} from '../server/chat/rules/posts/posts';
import {addReaction} from '../server/chat/rules/posts/reactions';
import {createTeam, leaveTeam} from '../server/chat/rules/teams';
import {startApp} from './support/app';
import {openChannel, openDrawer, waitForChannel} from './support/drawer';
import {activeScreen, type FirstScreen, OPENED_SCREENS, openScreen} from './support/open_screen';

/**
 * The chat outlives each test. Posts, config and memberships that one test changes are there for
 * the next ones, so the order of the tests matters: ben is removed from Planning only after the
 * tests in which he opens it.
 */
const app = await startApp({serviceWorkers: 'block'});
const {channel, team, user} = byName(app.chat);
const planning = channel('planning');

/**
 * Calls the rules of the server directly, so the author needs no page, and open pages get the post
 * as one from somebody else. Fields in `more`, such as `root_id`, are added to the post.
 */
const writePost = (author: string, message: string, more: Partial<PostRecord> = {}) =>
    createPost(app.chat, user(author), {channel_id: planning.id, message, ...more});

const applyTheme = (page: Page, theme: Theme): Promise<void> =>
    page.evaluate(
        style => {
            for (const [name, value] of Object.entries(style)) {
                // Inline properties of the root element win over those that a normal rule in a
                // style sheet sets there, so the theme changes without a reload. They stay until
                // the next theme overwrites them.
                document.documentElement.style.setProperty(name, value);
            }
        },
        themeStyle(theme) as Record<string, string>,
    );

/**
 * Has to run again after a page is loaded anew, because a reload drops both the global `axe` and
 * the added style sheet. `checkScreens` therefore calls it once the first screen has been reached.
 */
async function addAxe(page: Page): Promise<void> {
    await page.evaluate(axe.source);
    await page.evaluate(() => {
        // axe can't check the colours of what seems to be covered.
        const sheet = new CSSStyleSheet();
        // Hides a navigation menu that is neither open nor docked, so that it doesn't count as
        // lying above the screen.
        sheet.replaceSync('.nav-menu:not([data-open], [data-docked]) {visibility: hidden}');
        document.adoptedStyleSheets.push(sheet);
    });
}

/** The rules that a page breaks, with the first element of each. */
const runAxe = (page: Page, options: axe.RunOptions): Promise<string[]> =>
    page.evaluate(async given => {
        // Covered screens were checked before.
        const shown = {exclude: ['[inert]']};
        const run = async () => {
            // A new screen is covered for a moment, so that it takes no touches. Animations of style sheets may never end.
            const ending = document.getAnimations().filter(animation => !(animation instanceof CSSAnimation));
            // `finished` rejects when an animation is cancelled, for example because its element
            // is removed. `Promise.all` would then fail the whole check, while `allSettled` just
            // goes on.
            await Promise.allSettled(ending.map(({finished}) => finished));
            const {violations, ...others} = await (globalThis as unknown as {axe: typeof axe}).axe.run(shown, {
                resultTypes: ['violations'],
                preload: false,
                iframes: false,
                ...given,
            });
            // Disabled rows may have any colour, and one screen has no others.
            const hasCheckedColors = [...others.passes, ...others.inapplicable].some(({id}) => id === 'color-contrast');
            // With `resultTypes`, axe gives the full list of elements only for violations, but
            // still names the rules in the other lists. The ids are enough to see whether the
            // contrast was checked.
            return {violations, hasCheckedColors};
        };
        // If the contrast rule is neither among the passed nor the inapplicable ones, axe runs a
        // second time, and that result is final.
        let result = await run();
        if (!result.hasCheckedColors) {
            // Something else was just opening above the screen, such as an alert.
            result = await run();
        }
        const faults = result.violations.map(({id, nodes}) => `${id}: ${nodes[0]?.html.slice(0, 200)}`);
        // Colours that could not be checked count as a fault. Otherwise a screen would pass
        // although its contrast is unknown.
        return result.hasCheckedColors ? faults : [...faults, 'The colours could not be checked.'];
    }, options);

/** Checks a screen in the default theme, and its colours in the others too. */
async function checkScreen(page: Page, name: ScreenId): Promise<string[]> {
    const screen = activeScreen(page, name);
    // A screen is empty until its script is loaded.
    await screen.getByText(/\S/).filter({visible: true}).first().waitFor();
    // This wait also ends at once if the screen has no placeholder at all.
    await screen.locator('.skeleton').first().waitFor({state: 'hidden'});
    // Mentions are links that begin with "#", but don't lead to a part of the page.
    const faults = await runAxe(page, {rules: {'skip-link': {enabled: false}}});
    // The first run applies all rules in the theme that is already set. These four themes change
    // only the look, so the contrast rule is enough for them, and its faults carry the type of the
    // theme.
    for (const theme of [THEMES.sapphire, THEMES.quartz, THEMES.indigo, THEMES.onyx]) {
        await applyTheme(page, theme);
        const colorFaults = await runAxe(page, {runOnly: ['color-contrast']});
        faults.push(...colorFaults.map(fault => `${theme.type}: ${fault}`));
    }
    // The next screen is opened in the same page and starts with a run in the default theme, so
    // that has to be restored here.
    await applyTheme(page, THEMES.denim);
    return faults.map(fault => `${name}: ${fault}`);
}

/** Checks the first screen of a page, and others that are opened from there. */
async function checkScreens(page: Page, first: FirstScreen, others: readonly ScreenId[] = []): Promise<string[]> {
    await addAxe(page);
    const faults = await checkScreen(page, first);
    for (const name of others) {
        await openScreen(page, name);
        faults.push(...(await checkScreen(page, name)));
    }
    return faults;
}

const NO_MOTION = {reducedMotion: 'reduce'} as const;
/**
 * These screens are for users who are not signed in, so the groups below leave them out. The last
 * row of the table at the end opens them from "LoginOptions".
 */
const SIGN_IN_SCREENS: ScreenId[] = ['Login', 'ForgotPassword', 'MFA', 'SSO'];
/** Few enough that a busy machine checks them within the time of one test. */
const SCREENS_PER_TEST = 10;
const SCREENS = OPENED_SCREENS.filter(name => !SIGN_IN_SCREENS.includes(name));
/**
 * With 23 screens, for example, `Math.ceil(23 / 10)` gives 3 groups of 10, 10 and 3 names, as
 * `slice` stops at the end of the list.
 */
const GROUPS = Array.from({length: Math.ceil(SCREENS.length / SCREENS_PER_TEST)}, (_, index) =>
    SCREENS.slice(index * SCREENS_PER_TEST, (index + 1) * SCREENS_PER_TEST),
);

async function fillPlanning(): Promise<void> {
    // The message combines a link, mentions, code and a table, so that the check of the channel
    // covers all of them. A later test follows the link "the books", and needs its text and
    // target.
    const message = [
        `See [the books](${app.url}/alpha/channels/books), @ada and @gil. \`Done\`.`,
        `\`\`\`python\n${'print(1)\n'.repeat(12)}\`\`\``,
        `| City | Week |\n|---|---|\n${'| Oslo | 12 |\n'.repeat(12)}`,
    ].join('\n\n');
    const picture = sharp({create: {width: 300, height: 200, channels: 3, background: 'teal'}});
    const content = await picture.png().toBuffer();
    const file = {name: 'plan.png', content, image: await readImageInfo(content)};
    const post = writePost('ben', message, {file_ids: [addFile(app.chat, user('ben'), planning, file).id]});
    addReaction(app.chat, user('ben'), post, 'cake');
    // The reply takes the id of this post as its root, which gives the channel a thread.
    const {id: root_id} = writePost('ada', 'Who has the key?');
    writePost('ben', 'Me.', {root_id});
}

beforeAll(async () => {
    await fillPlanning();
    createTeam(app.chat, user('ben'), {name: 'gamma', display_name: 'Gamma', allow_open_invite: true});
    // Values of the config are strings, even those that switch something on or off.
    const banner = {EnableBanner: 'true', BannerText: 'The garden is open.', BannerColor: '#f2a93b'};
    app.controls.changeConfig({CollapsedThreads: 'always_on', ...banner});
});

test.each(GROUPS.map(names => ({names, first: names[0], last: names.at(-1)})))(
    'the screens from $first to $last pass axe, and open and close with the keyboard',
    async ({names}) => {
        const page = await app.signIn('ada', NO_MOTION);
        await openChannel(page, 'Planning');
        // Comparing with an empty list makes a failure show each fault with the name of its
        // screen.
        expect(await checkScreens(page, 'Channel', names)).toEqual([]);
    },
);

test('screen readers announce a channel that opens, new messages and mentions, and a message that could not be sent', async () => {
    const page = await app.signIn('ben');
    const log = page.getByRole('log');
    const openPlanning = async () => {
        // The wait for the announcement starts together with the opening, not after it, because
        // the log doesn't keep its text for good.
        await Promise.all([log.getByText('Planning').waitFor(), openChannel(page, 'Planning')]);
        await page.getByRole('main').getByText('I booked the large room.').waitFor();
    };
    await openPlanning();
    // A message that arrives before the channel is loaded is not announced.
    const writeAndListen = () => {
        writePost('ada', 'Here is the **plan**: :white_check_mark:\n- Oslo\n- Riga');
        return log.textContent();
    };
    // Each poll posts the message once more and reads the log at once, so what it hears can come
    // from an earlier round. The announcement begins with the author's full name, drops the marks
    // of bold text, reads the emoji by its name and joins the list items with a comma.
    await expect
        .poll(writeAndListen, {interval: 1000})
        .toContain('Ada Kern: Here is the plan: white check mark Oslo, Riga');
    await openChannel(page, 'Town Square');
    // An empty log proves that what follows is new, and not left over from Planning.
    await expect.poll(() => log.textContent()).toBe('');
    // Goes to Planning while ben looks at Town Square, so he hears of a mention in another
    // channel.
    writePost('ada', 'Is that fine, @ben?');
    await log.getByText('mention').waitFor();
    await openPlanning();
    // Messages that were there before the channel opened are not read out, although Ada has
    // written several.
    expect(await log.textContent()).not.toContain('Ada Kern');

    // The failure meets the first attempt. The one by "Try Again" has to get through, as the sent
    // message is awaited below.
    app.controls.fail('POST /posts', 500);
    await page.getByRole('textbox').fill('Thank you!');
    await page.getByRole('button', {name: 'Send'}).click();
    await log.getByText('Unable to send your message').waitFor();
    await page.getByRole('button', {name: 'Unable to send your message'}).press('Enter');
    await page.getByRole('button', {name: 'Try Again'}).press('Enter');
    const sent = page.getByRole('article').filter({hasText: 'Thank you!', has: page.getByLabel('Message options')});
    // Joined with ":focus", the locator matches only if the message itself has the focus, and
    // waiting gives the app time to move it there. Most focus checks below work like this.
    await sent.and(page.locator(':focus')).waitFor();

    await page.getByRole('button', {name: 'Planning'}).press('Enter');
    await page.getByRole('dialog', {name: 'Info'}).and(page.locator(':focus')).waitFor();
});

test('after a link to a channel, the focus is on its messages, and screen readers hear only of that channel', async () => {
    const page = await app.signIn('ben');
    await openChannel(page, 'Planning');
    const link = page.getByRole('link', {name: 'the books'});
    // After a tap, the focus goes to the messages and not to the text box, where it could open the
    // keyboard of the screen. The same link is pressed with Enter further down, and then the text
    // box gets it.
    await link.tap();
    await waitForChannel(page, 'Books');
    await page.getByRole('main').and(page.locator(':focus')).waitFor();

    // Loads the app anew at Planning, although Books was open last. If the app went through Books
    // first, the log would name it.
    await page.goto('/alpha/channels/planning');
    const log = page.getByRole('log');
    await log.getByText('Planning').waitFor();
    expect(await log.textContent()).not.toContain('Books');

    // With a physical keyboard, the user can write at once.
    await link.press('Enter');
    await waitForChannel(page, 'Books');
    await page.getByRole('textbox').and(page.locator(':focus')).waitFor();
});

test('of many messages at once, screen readers read the first ones, and then how many have followed', async () => {
    const page = await app.signIn('ben');
    const log = page.getByRole('log');
    await openChannel(page, 'Planning');
    // From here on, the timers of the page can be moved forward, which saves the test the real
    // wait below.
    await page.clock.install();
    const writeAndListen = () => {
        writePost('ada', 'Is everybody here?');
        return log.textContent();
    };
    await expect.poll(writeAndListen, {interval: 1000}).toContain('Is everybody here?');
    // The nine messages follow each other without a pause, so they arrive faster than they could
    // be read out.
    for (let seat = 1; seat <= 9; seat += 1) {
        writePost('ada', `Seat ${seat} is taken.`);
    }
    // Once the last message is on the screen, its absence from the log can't be due to a late
    // arrival.
    await page.getByRole('article').filter({hasText: 'Seat 9 is taken.'}).waitFor();
    expect(await log.textContent()).not.toContain('Seat 9');
    await page.clock.fastForward(10_000);
    await log.getByText('more new messages').waitFor();
});

test('after a message is deleted by its button for the keyboard, the focus goes to the next message', async () => {
    writePost('ben', 'The shed is locked.');
    writePost('ada', 'Not any more.');
    const page = await app.signIn('ben');
    await openChannel(page, 'Planning');
    const getMessage = (text: string) => page.getByRole('article').filter({hasText: text});
    const message = getMessage('The shed is locked.');
    const options = message.getByRole('button', {name: 'Message options'});
    const getWidth = () => options.evaluate(button => button.clientWidth);
    // The button is one pixel wide rather than hidden, so it stays in reach of screen readers.
    expect(await getWidth()).toBe(1);
    // People who see the screen find the button when the keyboard reaches the message.
    await page.keyboard.press('Tab');
    // Browsers judge by the last input whether a focus that a script sets should be visible as one
    // of the keyboard, so the Tab has to come before.
    await message.focus();
    await expect.poll(getWidth).toBeGreaterThan(20);
    await options.press('Enter');
    await page.getByRole('button', {name: 'Delete'}).press('Enter');
    // The menu and the question both have a button "Delete", so this one is looked up inside the
    // question.
    await page.getByRole('alertdialog').getByRole('button', {name: 'Delete'}).press('Enter');
    await getMessage('Not any more.').and(page.locator(':focus')).waitFor();
});

test('after a message has left the list of pinned ones, the focus goes to the next one', async () => {
    // Three messages give the middle one a neighbour on each side, which shows in what direction
    // the focus moves.
    for (const message of ['Bring a key.', 'Lock the door.', 'Switch off the light.']) {
        pinPost(app.chat, writePost('ada', message), true);
    }
    const page = await app.signIn('ben');
    await openChannel(page, 'Planning');
    await openScreen(page, 'PinnedPosts');
    // The same messages are also in the channel below, so the search is limited to the list of
    // pinned ones.
    const getPinned = (text: string) =>
        page.getByTestId('pinned_messages.screen').getByRole('article').filter({hasText: text});
    await getPinned('Lock the door.').press(' ');
    await page.getByRole('button', {name: 'Unpin from Channel'}).press('Enter');
    // The next message in this list is the one that was written earlier, not "Switch off the
    // light."
    await getPinned('Bring a key.').and(page.locator(':focus')).waitFor();
});

test('screen readers hear how many channels were found, and the name of the drawer when it opens again', async () => {
    const page = await app.signIn('ada');
    await openDrawer(page);
    // The count below holds as long as "plan" matches a single channel that ada can find.
    await page.getByRole('searchbox').fill('plan');
    await page.getByRole('log').getByText('1 result').waitFor();
    await page.getByRole('button', {name: 'Planning'}).press('Enter');
    await waitForChannel(page, 'Planning');
    await openDrawer(page);
    await page.getByRole('region', {name: 'Channels and teams'}).and(page.locator(':focus')).waitFor();
});

test('after the user was removed from a channel, the focus is in the next one', async () => {
    const page = await app.signIn('ben');
    await openChannel(page, 'Planning');
    // Puts the focus into the channel that is about to go away, so that the app has to find a new
    // place for it.
    await page.getByRole('textbox').tap();
    leaveChannel(app.chat, user('ben'), planning, user('ada'));
    await page.getByRole('alertdialog').getByRole('button', {name: 'OK'}).tap();
    // Accepts the focus on the screen itself or on something inside it.
    await activeScreen(page, 'Channel').and(page.locator(':focus, :has(:focus)')).waitFor();
});

test('the notice of an archived channel has the focus of a user who was writing, but not of one who opens it', async () => {
    // The link in this message leads back to the channel after it has been archived and closed.
    createPost(app.chat, user('ada'), {channel_id: channel('town-square').id, message: 'All costs: ~budget'});
    const page = await app.signIn('ben');
    await openChannel(page, 'Budget');
    await page.getByRole('textbox').pressSequentially('This is');
    archiveChannel(app.chat, user('ada'), channel('budget'));
    // The notice takes over the focus from the text box, in which ben was in the middle of a
    // sentence.
    await page.locator('p:focus').filter({hasText: 'archived channel'}).waitFor();
    await page.getByRole('button', {name: 'Close Channel'}).click();
    await page.getByRole('link', {name: '~Budget'}).click();
    await waitForChannel(page, 'Budget');
    await page.getByRole('main').and(page.locator(':focus')).waitFor();
});

/** Presses an element as screen readers do in Firefox. */
const pressWithoutPointer = (target: Locator) =>
    target.evaluate(element => {
        const {x: clientX, y: clientY} = element.getBoundingClientRect();
        // `detail` is 1, as for a real click, whereas `element.click()` would give 0. No pointer
        // events come before the press, and the type of the pointer stays empty.
        const press = {bubbles: true, detail: 1, clientX, clientY};
        // A dispatched event runs the listeners, but the browser doesn't move the focus for it as
        // it does for a real press.
        element.dispatchEvent(new MouseEvent('mousedown', press));
        element.dispatchEvent(new PointerEvent('click', press));
    });

test('screen readers can answer a question right after typing, and add a reaction while text is selected', async () => {
    addReaction(app.chat, user('ben'), writePost('ben', 'The kettle is on.'), 'tea');
    writePost('ada', 'Mine, too.');
    const page = await app.signIn('ada');
    await openChannel(page, 'Planning');
    const message = page.getByRole('article').filter({hasText: 'Mine, too.'});
    await page.getByRole('textbox').pressSequentially('a draft');
    await pressWithoutPointer(message.getByRole('button', {name: 'Message options'}));
    await pressWithoutPointer(page.getByRole('button', {name: 'Delete'}));
    await pressWithoutPointer(page.getByRole('alertdialog').getByRole('button', {name: 'Delete'}));
    await message.waitFor({state: 'detached'});
    // The selection has to be there when the reaction is pressed, as the press must count in spite
    // of it.
    await page.getByText('The kettle is on.').selectText();
    await pressWithoutPointer(page.getByRole('button', {name: 'tea, 1'}));
    await page.getByRole('button', {name: 'tea, 2'}).waitFor();
});

test('after a question that a closing menu has asked, the focus returns to the button of the menu', async () => {
    const page = await app.signIn('ada');
    await openChannel(page, 'Planning');
    await page.getByRole('textbox').fill('a draft');
    // Leaves the draft behind in Planning, and "Logout" then asks a question before it goes on.
    await openChannel(page, 'Town Square');
    const menuButton = page.getByRole('button', {name: 'More Options'});
    // Until the drawer has closed, the button can't have the focus.
    await menuButton.click({trial: true});
    await menuButton.press('Enter');
    await page.getByRole('button', {name: 'Logout'}).press('Enter');
    await page.getByRole('alertdialog').getByRole('button', {name: 'Cancel'}).press('Enter');
    // "Logout" is gone with its menu, so the focus goes back to the button that had opened the
    // menu.
    await menuButton.and(page.locator(':focus')).waitFor();
});

// Each row prepares the server and returns a page that is about to show its first screen. The rows
// run in this order, and the config of one is still there for the next.
test.each<[FirstScreen, open: () => Promise<Page>, others?: ScreenId[]]>([
    [
        'SelectServer',
        async () => {
            // The failure has no end, so the app can't leave the screen while it is being checked.
            app.controls.fail('GET /system/ping', 503, Number.POSITIVE_INFINITY);
            return app.open(NO_MOTION);
        },
    ],
    [
        'TermsOfService',
        async () => {
            app.controls.publishTerms('ada', 'Be kind.');
            return app.signIn('ada', NO_MOTION);
        },
    ],
    [
        'ErrorTeamsList',
        async () => {
            // Without this, the terms that the row before has published would be shown first.
            app.controls.changeConfig({EnableCustomTermsOfService: 'false'});
            const page = await app.signIn('gil', NO_MOTION);
            leaveTeam(app.chat, user('gil'), team('alpha'));
            await activeScreen(page, 'SelectTeam').waitFor();
            // The request may fail only after "SelectTeam" is open, since signing in needs the
            // teams as well. The reload then asks for them again and gets the error.
            app.controls.fail('GET /users/me/teams', 500, Number.POSITIVE_INFINITY);
            await page.reload();
            return page;
        },
    ],
    [
        'LoginOptions',
        async () => {
            // The server chooses the colours of its buttons.
            const colors = {LDAPLoginButtonColor: '#145dbf'};
            app.controls.changeConfig({EnableLdap: 'true', EnableSignUpWithGitLab: 'true', ...colors});
            return app.open(NO_MOTION);
        },
        SIGN_IN_SCREENS,
    ],
])('the first screen "%s" passes axe', async (name, open, others) => {
    // `open` has finished, with any reload, before axe is added to the page.
    expect(await checkScreens(await open(), name, others)).toEqual([]);
});
