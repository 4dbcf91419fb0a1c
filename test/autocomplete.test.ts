/*
 * Drives the message, reply, edit and search fields in a browser and checks which key, tap or
 * click accepts a suggestion, which one sends or searches, and what text results. One app is
 * started before the tests and serves them all, so users and messages that one test adds to its
 * chat are still there for the tests after it. Each test signs in as Ada, fills a field, and waits
 * for an option before it presses a key, so that the key meets an open list. The result is read
 * from the field: completed text means that a suggestion was accepted, an empty message field that
 * the message was sent.
 */
import type {Page} from 'playwright-core';
import {expect, test} from 'vitest';
import {byName} from '../server/chat/by_name';
import {joinTeam} from '../server/chat/rules/teams';
import {createUser} from '../server/chat/rules/users/users';
import {PASSWORD} from '../server/sample/small';
import {startApp} from './support/app';
import {openDrawer} from './support/drawer';
import {activeScreen, openScreen} from './support/open_screen';

const app = await startApp({serviceWorkers: 'block'});

const messageField = (page: Page) => page.getByTestId('channel.post_draft.post.input');
const suggestion = (page: Page, name: string | RegExp) => page.getByRole('option', {name});

test('a tap, Tab or Enter accepts a suggestion, and Enter sends the message if there is none', async () => {
    const page = await app.signIn('ada');
    await messageField(page).fill('for @be and more');
    await messageField(page).evaluate((field: HTMLTextAreaElement) => field.setSelectionRange(7, 7));
    await suggestion(page, '@ben').tap();
    expect(await messageField(page).inputValue()).toBe('for @ben  and more');
    await page.keyboard.type('~town');
    await suggestion(page, 'Town Square').waitFor();
    await page.keyboard.press('Tab');
    await page.keyboard.type(':tada');
    await suggestion(page, ':tada:').waitFor();
    // Enter has to insert here although "tada" is already a whole name. The next test shows that
    // Enter sends after a whole username or channel name if no arrow key came before it.
    await page.keyboard.press('ArrowDown');
    await page.keyboard.press('Enter');
    expect(await messageField(page).inputValue()).toBe('for @ben ~town-square 🎉  and more');
    // One undo takes back the emoji together with its added space and restores ":tada" with the
    // caret behind it. The "!" therefore lands before " and more", with a single space left.
    await page.keyboard.press('ControlOrMeta+z');
    await page.keyboard.type('!');
    expect(await messageField(page).inputValue()).toBe('for @ben ~town-square :tada! and more');

    await messageField(page).fill('hi @ben');
    // As a screen reader does.
    await suggestion(page, '@ben').evaluate((option: HTMLElement) => {
        // The focus leaves the text field before the click. The typing below reaches the message
        // only if accepting the suggestion gives the focus back to the field, behind the inserted
        // space.
        option.focus();
        option.click();
    });
    await page.keyboard.type('and all');
    expect(await messageField(page).inputValue()).toBe('hi @ben and all');

    await messageField(page).fill('see you @all');
    await suggestion(page, '@all').waitFor();
    await page.keyboard.press('Escape');
    await suggestion(page, '@all').waitFor({state: 'detached'});
    await messageField(page).fill('lunch @here');
    await suggestion(page, '@here').waitFor();
    // This is the text whose list Escape closed. Its list has to open again once another mention
    // has been in the field, so the dismissal must not be remembered for good.
    await messageField(page).fill('see you @all');
    await suggestion(page, '@all').waitFor();
    await messageField(page).fill('lunch @here');
    await suggestion(page, '@here').waitFor();
    await page.keyboard.press('Tab');
    expect(await messageField(page).inputValue()).toBe('lunch @here ');
    await messageField(page).fill('hi @be');
    await suggestion(page, '@ben').waitFor();
    await page.keyboard.press('Enter');
    expect(await messageField(page).inputValue()).toBe('hi @ben ');
    await page.keyboard.press('Enter');
    // Sending takes a moment, so the field is polled until it is empty. Accepted suggestions are
    // checked at once, without polling.
    await expect.poll(() => messageField(page).inputValue()).toBe('');
    // All email addresses end in "@example.org".
    await messageField(page).fill('hi @exam');
    // A search that included the email addresses would find users for "exam", and Enter would
    // insert one of them instead of sending.
    await page.keyboard.press('Enter');
    await expect.poll(() => messageField(page).inputValue()).toBe('');
});

test('Enter sends a message whose last name is complete, or that has a space behind the "@"', async () => {
    const page = await app.signIn('ada');
    for (const text of ['coffee @ ortiz', 'thanks @ben', 'thanks @ben or', 'see ~town-square']) {
        await messageField(page).fill(text);
        // Waiting for an option proves that the list is open in each round. Enter then has a
        // suggestion that it could accept, and still has to send.
        await suggestion(page, /@ben|Town Square/).waitFor();
        await page.keyboard.press('Enter');
        await expect.poll(() => messageField(page).inputValue()).toBe('');
    }
    const names = {username: 'r.adler', first_name: 'Ruben', last_name: 'Adler'};
    const ruben = createUser(app.chat, {...names, password: PASSWORD});
    joinTeam(app.chat, ruben, byName(app.chat).team('alpha'));
    await messageField(page).fill('@ruben ad');
    await suggestion(page, '@r.adler').waitFor();
    await page.keyboard.press('Enter');
    expect(await messageField(page).inputValue()).toBe('@r.adler ');
    await messageField(page).fill('@ben ad');
    await suggestion(page, '@r.adler').waitFor();
    await page.keyboard.press('Enter');
    await expect.poll(() => messageField(page).inputValue()).toBe('');
});

test('the arrow keys move the caret through a mention, and Enter sends the message there', async () => {
    const page = await app.signIn('ada');
    await messageField(page).fill('one\n@be\ntwo');
    await page.keyboard.press('ArrowUp');
    await suggestion(page, '@ben').waitFor();
    // With the list open, this key still has to move the caret and not the selection in the list.
    // The "!" proves it by landing in the first line: "one!".
    await page.keyboard.press('ArrowUp');
    await page.keyboard.type('!');
    await page.keyboard.press('ArrowDown');
    await suggestion(page, '@ben').waitFor();
    expect(await messageField(page).inputValue()).toBe('one!\n@be\ntwo');
    await page.keyboard.press('Enter');
    await expect.poll(() => messageField(page).inputValue()).toBe('');
});

test('Enter completes the name of an emoji, but sends a smiley', async () => {
    const page = await app.signIn('ada');
    await messageField(page).fill('done :tad');
    await suggestion(page, ':tada:').waitFor();
    await page.keyboard.press('Enter');
    expect(await messageField(page).inputValue()).toBe('done 🎉 ');
    await messageField(page).fill('bye :D');
    // ":D" is the start of ":dog:" too, so the list is open and Enter must prefer the smiley to
    // the suggestion.
    await suggestion(page, ':dog:').waitFor();
    await page.keyboard.press('Enter');
    await expect.poll(() => messageField(page).inputValue()).toBe('');
});

test('a key that follows the last letter at once acts on the suggestions for the whole text', async () => {
    const page = await app.signIn('ada');
    /** Types when the key event starts, so that no frame is drawn between the text and the key. */
    const typeAndPress = async (text: string, key: string) => {
        await page.evaluate(typed => {
            const type = () => document.execCommand('insertText', false, typed);
            // A capturing listener on the window runs before listeners on the elements inside it,
            // so the text is in the field when the app handles the key. `once` removes it, or the
            // next key would insert the text again.
            window.addEventListener('keydown', type, {capture: true, once: true});
        }, text);
        await page.keyboard.press(key);
    };
    await messageField(page).fill('~');
    await suggestion(page, 'Budget').waitFor();
    // The list on the screen still belongs to the bare "~". Tab has to choose from the channels
    // that match "~town".
    await typeAndPress('town', 'Tab');
    expect(await messageField(page).inputValue()).toBe('~town-square ');

    await messageField(page).fill(':');
    await suggestion(page, ':+1:').waitFor();
    await typeAndPress('tada', 'Tab');
    expect(await messageField(page).inputValue()).toBe('🎉 ');

    await messageField(page).fill('hi @ben');
    await suggestion(page, '@ben').waitFor();
    await typeAndPress('!', 'Enter');
    await expect.poll(() => messageField(page).inputValue()).toBe('');
});

test('a suggestion replaces the word that an input method composes, which then begins another one', async () => {
    const page = await app.signIn('ada');
    await messageField(page).fill('hi @');
    // Playwright's keyboard cannot compose text, so the test speaks the DevTools protocol, which
    // ties it to Chromium.
    const typist = await page.context().newCDPSession(page);
    await typist.send('Input.imeSetComposition', {text: 'be', selectionStart: 2, selectionEnd: 2});
    await suggestion(page, '@ben').tap();
    await typist.send('Input.imeSetComposition', {text: 'there', selectionStart: 5, selectionEnd: 5});
    expect(await messageField(page).inputValue()).toBe('hi @ben there');
});

test('suggests users from the server, and ignores outdated answers', async () => {
    const page = await app.signIn('ada');
    app.controls.hold('GET /users/autocomplete');
    // The wait is set up before the text is filled in, because a request that was sent earlier
    // would be missed.
    const asked = page.waitForRequest(/users\/autocomplete/);
    await messageField(page).fill('@cl');
    await asked;
    await messageField(page).fill('~town');
    await suggestion(page, 'Town Square').waitFor();
    const answer = page.waitForResponse(/users\/autocomplete/);
    app.controls.release('GET /users/autocomplete');
    await answer;
    await messageField(page).fill('@cl');
    await suggestion(page, '@cleo').and(page.locator('[aria-description="Channel Members"]')).waitFor();
    expect(await page.getByRole('option').count()).toBe(1);
});

test('completes commands of apps word by word', async () => {
    const page = await app.signIn('ada');
    await messageField(page).fill('/gard');
    // Quick clicks in the same place would be a double click.
    await suggestion(page, 'garden').click();
    await suggestion(page, 'water').click({delay: 300});
    // Each accepted word ends with a space, so the "4" can follow "water" directly.
    await page.keyboard.type('4 --am');
    await suggestion(page, '--amount').click();
    await suggestion(page, 'plenty').click({delay: 300});
    expect(await messageField(page).inputValue()).toBe('/garden water 4 --amount plenty ');
});

test('"+:" with an emoji reacts to the newest message, but not within a text', async () => {
    const page = await app.signIn('ada');
    await messageField(page).fill('React to this.');
    await page.keyboard.press('Enter');
    await page.getByText('React to this.').waitFor();
    // Text on the page does not prove that the server has the message, so the test looks into the
    // server's data before it reacts to it.
    await expect.poll(() => [...app.chat.db.posts.values()].some(post => post.message === 'React to this.')).toBe(true);
    // Behind "+:" come other words, so this is a text, and the emoji is inserted into it. Only
    // "+:tada" as the whole text becomes a reaction, which empties the field.
    await messageField(page).fill('+: well done :tada');
    await suggestion(page, ':tada:').tap();
    expect(await messageField(page).inputValue()).toBe('+: well done 🎉 ');
    await messageField(page).fill('+:tada');
    await suggestion(page, ':tada:').click({delay: 300});
    expect(await messageField(page).inputValue()).toBe('');
    await page.getByRole('button', {name: /tada/}).waitFor();
});

test('a text field has the focus from the tap on the search button on, or Safari shows no keyboard', async () => {
    const page = await app.signIn('ada');
    // Safari lacks this API. Without the property, the app meets the same condition in Chromium.
    await page.evaluate(() => Reflect.deleteProperty(Navigator.prototype, 'virtualKeyboard'));
    const button = page.getByTestId('channel.search.button');
    const focused = await button.evaluateHandle((element: HTMLElement) => {
        const tags: string[] = [];
        document.addEventListener('focusin', ({target}) => tags.push((target as Element).tagName));
        element.click();
        // `click` runs its handlers before it returns, so a tag ahead of this marker was focused
        // during the tap itself. The array lives on in the page and collects later focus changes,
        // hence the `slice` below.
        tags.push('end of the tap');
        return tags;
    });
    // On a tablet with a keyboard, the user can type before the search has opened.
    await page.keyboard.type('tea');
    const field = page.getByPlaceholder('Search').and(page.locator(':focus'));
    await expect.poll(() => field.inputValue()).toBe('tea');
    expect((await focused.jsonValue()).slice(0, 2)).toEqual(['TEXTAREA', 'end of the tap']);
});

test('suggests users, channels and dates for search filters', async () => {
    const page = await app.signIn('ada');
    await messageField(page).and(page.locator(':focus')).waitFor();
    await page.getByRole('button', {name: 'Search'}).first().click();
    const field = page.getByTestId('search.search_bar.search.input');
    await page.locator('input:focus').waitFor();
    await page.getByTestId('search.from_section').click();
    await suggestion(page, '@ben').tap();
    await page.keyboard.type('in:');
    await suggestion(page, 'Town Square').tap();
    await page.keyboard.type('before:');
    const previous = page.getByRole('button', {name: 'Previous Month'});
    await previous.press('Enter');
    await previous.press('Enter');
    const today = new Date();
    // A negative month rolls over into the year before: in January, 0 - 2 gives November. The day
    // defaults to 1, so a short month cannot overflow into the next.
    const month = new Date(today.getFullYear(), today.getMonth() - 2);
    const name = month.toLocaleDateString('en', {month: 'long', year: 'numeric'});
    // Screen readers hear which month it is. The Tab key skips the others.
    await page.getByRole('log').getByText(name).waitFor();
    await page.keyboard.press('Tab');
    await page.keyboard.press('Tab');
    // `exact` keeps "1" from matching "10" or "21", and the region keeps out the same day of other
    // months.
    const getDay = (day: string) => page.getByRole('region', {name}).getByRole('button', {name: day, exact: true});
    await getDay('1').and(page.locator(':focus')).waitFor();
    await getDay('7').tap();
    // The parts are read in local time. `toISOString` would convert to UTC and could give the day
    // before. `getMonth` counts from 0, so November is 10 and becomes "11".
    const day = `${month.getFullYear()}-${String(month.getMonth() + 1).padStart(2, '0')}-07`;
    expect(await field.inputValue()).toBe(`from: ben in: town-square before: ${day} `);

    // The button was tapped, so it gets no focus ring although the keyboard was used since.
    await page.keyboard.press('Enter');
    await page.goBack();
    const opener = page.getByTestId('channel.search.button');
    await expect.poll(() => opener.evaluate(button => button.matches(':focus'))).toBe(true);
    expect(await opener.evaluate(button => button.matches(':focus-visible'))).toBe(false);
});

test('Enter completes the name in a search filter, or searches, and the user can go on typing', async () => {
    const page = await app.signIn('ada');
    await page.getByRole('button', {name: 'Search'}).first().click();
    const field = page.getByTestId('search.search_bar.search.input');
    await field.fill('room from:be');
    await suggestion(page, '@ben').waitFor();
    await page.keyboard.press('Enter');
    expect(await field.inputValue()).toBe('room from: ben ');
    // The server finds a group by the usernames of its members.
    await field.fill('room in:ada,');
    await suggestion(page, '@ada, ben, cleo').waitFor();
    await page.keyboard.press('Enter');
    // The option shows spaces between the names, but the filter gets none, which keeps its value a
    // single word.
    expect(await field.inputValue()).toBe('room in: @ada,ben,cleo ');
    app.controls.hold('GET /teams/:id/channels/search_autocomplete');
    await field.fill('room in:planning');
    // The server's answer is held back, so this option has to appear without it. "planning" is
    // complete, so Enter searches.
    await suggestion(page, 'Planning').waitFor();
    const list = page.getByTestId('channel_mention_suggestion.list');
    expect(await list.textContent()).not.toContain('Direct Messages');
    await page.keyboard.press('Enter');
    await activeScreen(page, 'Search').getByText('I booked the large room.').waitFor();
    await page.locator('[data-pane]:focus').waitFor();
    await page.keyboard.type('gate');
    // After the search, a pane has the focus and not the field. Typing still goes to the field,
    // set off from the filter by a space.
    expect(await field.inputValue()).toBe('room in:planning gate');

    for (const [key, corrected] of [
        ['Backspace', 'gates'],
        ['ControlOrMeta+A', 's'],
    ] as const) {
        await field.fill('gate');
        await page.keyboard.press('Enter');
        await page.locator('[data-pane]:focus').waitFor();
        await page.keyboard.press(key);
        await page.keyboard.type('s');
        expect(await field.inputValue()).toBe(corrected);
    }
});

test('suggests the members and channels for a message from another team', async () => {
    const page = await app.signIn('ada');
    await openDrawer(page);
    await page.getByRole('button', {name: 'Teams', exact: true}).click();
    // The event is sent straight to the button, without Playwright's checks that it is visible,
    // still and uncovered.
    await page.getByRole('button', {name: 'Beta'}).dispatchEvent('click');
    await page.locator('[data-screen=Channel] h1', {hasText: 'Town Square'}).waitFor();
    await openScreen(page, 'RecentMentions');
    await page.getByRole('article').filter({hasText: 'bring the plan'}).last().press(' ');
    await activeScreen(page, 'PostOptions').getByRole('button', {name: 'Reply'}).click();
    const reply = page.getByTestId('thread.post_draft.post.input');
    await reply.fill('@gil');
    await suggestion(page, '@gil').waitFor();
    await reply.fill('~budg');
    await suggestion(page, '~budget').waitFor();

    await activeScreen(page, 'Thread').getByRole('article').last().press(' ');
    await activeScreen(page, 'PostOptions').getByRole('button', {name: 'Edit'}).click();
    // Editing has a text field of its own, so the suggestions are checked there as well as in the
    // reply.
    await page.getByTestId('edit_post.message.input').fill('@gil');
    await suggestion(page, '@gil').waitFor();
});
