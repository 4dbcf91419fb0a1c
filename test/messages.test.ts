/*
 * Checks in a browser how single messages are displayed and used: their formatting and writing
 * direction, the screens that open from them, and what happens when text is selected or copied.
 * Each test signs in on a page of its own, but they share one app, so messages and settings from
 * earlier tests are still there. Messages are written to `app.chat` directly and then found by
 * their id or their text. Where the page could do something unwanted, such as opening a screen,
 * the tests check that no such screen exists afterwards.
 */
import {setTimeout as sleep} from 'node:timers/promises';
import {expect, test} from 'vitest';
import {byName} from '../server/chat/by_name';
import {leaveChannel} from '../server/chat/rules/channels/channel_members';
import {addedMessage, postSystemMessage} from '../server/chat/rules/channels/system_messages';
import {addFile} from '../server/chat/rules/files';
import {createPost, deletePost} from '../server/chat/rules/posts/posts';
import {addReaction} from '../server/chat/rules/posts/reactions';
import {startApp} from './support/app';
import {openChannel} from './support/drawer';

const app = await startApp({serviceWorkers: 'block'});

/**
 * Contains what the full views need: 12 lines of code and 12 table rows, numbered from 0 to 11,
 * which is more than the message itself shows. The second link has an address that must not become
 * a link, and the list starts at 0.
 */
const MESSAGE = `
See [the books](${app.url}/alpha/channels/books), not [this](javascript:alert(1)).

\`\`\`python
${Array.from({length: 12}, (_, index) => `print(${index})`).join('\n')}
\`\`\`

| City | Week |
|---|---|
${Array.from({length: 12}, (_, index) => `| Oslo | ${index} |`).join('\n')}

0. Preface
`;

test('opens long code blocks, tables and links of a message', async () => {
    const ada = await app.signIn('ada');
    const {user, channel} = byName(app.chat);
    createPost(app.chat, user('ben'), {channel_id: channel('town-square').id, message: MESSAGE});
    // The last match is the newest message, in case an earlier one has the same text.
    const post = ada.locator('li', {hasText: 'See the books'}).last();

    // The message shows four of the twelve lines of code. `print(11)` is the last line, so finding
    // it means that the full code is open.
    await post.getByText('+8 more lines').click();
    await ada.getByRole('heading', {name: 'Python Code'}).waitFor();
    await ada.getByText('print(11)').waitFor();
    await ada.goBack();

    await post.getByRole('button', {name: 'Table'}).click();
    await ada.getByRole('cell', {name: '11'}).waitFor();
    await ada.goBack();

    // The list must keep its own first number, although 0 is easily mistaken for a missing one.
    expect(await post.locator('li[value="0"]').count()).toBe(1);
    // Only the books are a link. The `javascript:` address must not be one.
    expect(await post.getByRole('link').count()).toBe(1);
    // The wait begins before the click, so that a tab which opens at once isn't missed. The same
    // link is then tried with the menu and with a plain click, which stays in this tab.
    const tab = ada.context().waitForEvent('page');
    await post.getByRole('link', {name: 'the books'}).click({modifiers: ['ControlOrMeta']});
    await (await tab).close();
    await post.getByRole('link', {name: 'the books'}).click({button: 'right'});
    await ada.getByText('Copy URL').click();
    await post.getByRole('link', {name: 'the books'}).click();
    // The channel's introduction names it as well.
    await ada.getByRole('heading', {name: 'Books'}).first().waitFor();
});

test('the middle mouse button opens a mentioned channel in a new tab', async () => {
    const ada = await app.signIn('ada', {isMobile: false, hasTouch: false});
    const {user, channel} = byName(app.chat);
    createPost(app.chat, user('ben'), {channel_id: channel('town-square').id, message: 'It is in ~budget.'});
    // Registered before the click, as the event isn't repeated for a later listener.
    const tab = ada.context().waitForEvent('page');
    await ada.getByRole('link', {name: '~Budget'}).click({button: 'middle'});
    await (await tab).getByPlaceholder('Write to Budget').waitFor();
});

test('code, URLs, names and phone numbers run from left to right in an Arabic message', async () => {
    const {user, channel} = byName(app.chat);
    // Each part follows an Arabic word on a line of its own. Signs such as `-`, `/`, `~` and `+`
    // have no direction themselves, so without isolation they would move to the other side of the
    // part.
    const message = ['`--help`', 'https://a.org/-/', '~planning', '#news', '@gil', '+49 30 123']
        .map(part => `مرحبا ${part}`)
        .join('\n');
    const post = createPost(app.chat, user('ben'), {channel_id: channel('town-square').id, message});
    const ada = await app.signIn('ada');
    // Takes the elements directly inside the paragraph that enclose the parts.
    const parts = ada.locator(`[data-item="${post.id}"] p > :is(a, code, bdi)`);
    await parts.last().waitFor();
    // Keeps the elements whose first letter is at their left edge. A part that runs from right to
    // left has its first letter at the right, is filtered out and is then missing from the
    // expected list.
    const startingLeft = await parts.evaluateAll(elements =>
        elements
            .filter(element => {
                const firstLetter = new Range();
                // The text may be nested deeper, so the range starts in the first text node and
                // covers one character.
                firstLetter.setStart(document.createTreeWalker(element, NodeFilter.SHOW_TEXT).nextNode() ?? element, 0);
                firstLetter.setEnd(firstLetter.startContainer, 1);
                // Code has a padding.
                return firstLetter.getBoundingClientRect().left < element.getBoundingClientRect().left + 5;
            })
            .map(element => element.textContent),
    );
    // The mentions are written with short names but displayed with the full ones.
    expect(startingLeft).toEqual(['--help', 'https://a.org/-/', '~Planning', '#news', '@Gil Tan', '+49 30 123']);
});

test('lists, quotes and tables in Arabic begin on the right', async () => {
    const {user, channel} = byName(app.chat);
    const message = '1. مرحبا\n\n> مرحبا\n\n| مرحبا | كتاب |\n|---|---|\n| 1 | 2 |';
    const post = createPost(app.chat, user('ben'), {channel_id: channel('town-square').id, message});
    // On a tablet, the table is narrower than the message.
    const ada = await app.signIn('ada', {viewport: {width: 1024, height: 768}});
    const content = ada.locator(`[data-item="${post.id}"]`);
    await content.getByRole('table').waitFor();
    // The space between the right edge of a block and that of its text. Number and quotation mark
    // stand there when the text begins on the right; if they stood on the left, the space would be
    // near 0.
    const spaces = await content.locator(':is(ol, blockquote):has(p)').evaluateAll(blocks =>
        blocks.map(block => {
            const text = block.querySelector('p')?.getBoundingClientRect();
            return block.getBoundingClientRect().right - (text?.right ?? 0);
        }),
    );
    // The widths that the number and the quotation mark need.
    expect(spaces).toEqual([expect.closeTo(22, -1), expect.closeTo(24, -1)]);
    // The first column must be to the right of the second. If there is no second one, the
    // comparison with infinity fails.
    const columns = await content.locator('th').evaluateAll(cells => cells.map(cell => cell.getBoundingClientRect().x));
    expect(columns[0]).toBeGreaterThan(columns[1] ?? Number.POSITIVE_INFINITY);
    // The elements come in the order of the document, so the quote is first. Being narrower than
    // the message, the table would end further left if it weren't aligned to the right.
    const [quote, table] = await content
        .locator('blockquote, table')
        .evaluateAll(blocks => blocks.map(block => block.getBoundingClientRect().right));
    expect(table).toBeCloseTo(quote ?? 0);
});

test('a wide table has the full width, and a missing picture keeps its place', async () => {
    const {user, channel} = byName(app.chat);
    const message = `![the harbour](${app.url}/missing.png)\n\n| City | Weather |\n|---|---|\n| Oslo | Rain |`;
    const post = createPost(app.chat, user('ben'), {channel_id: channel('town-square').id, message});
    // No emoji has this name, so the reaction must show the name itself.
    addReaction(app.chat, user('ben'), post, 'not_an_emoji');
    const ada = await app.signIn('ada');
    const row = ada.locator(`[data-item="${post.id}"]`);
    await row.getByText('the harbour').waitFor();
    await row.getByText(':not_an_emoji:').waitFor();
    const table = await row.getByRole('table').boundingBox();
    const picture = await row.getByText('the harbour').boundingBox();
    // The cells are short, so the table is this wide only if it fills the message. The picture
    // can't be loaded, but its description stands in a box as high as a picture.
    expect(table?.width).toBeGreaterThan(300);
    expect(picture?.height).toBeGreaterThan(300);
});

test('shows a picture while its message is being sent', async () => {
    const ada = await app.signIn('ada');
    // The request gets no answer, so the message stays in the state of being sent. It isn't
    // released afterwards; the other tests write with `createPost`, which doesn't use this
    // request.
    app.controls.hold('POST /posts');
    await ada.getByTestId('channel.post_draft.post.input').fill(`![a seedling](${app.url}/icons/icon-192.png)`);
    await ada.getByRole('button', {name: 'Send'}).click();
    await ada.getByRole('button', {name: 'a seedling'}).waitFor();
});

test.each([
    ['code', '```\nnpm ci && npm start\n```', 'npm ci'],
    ['a table', '| City | Weather |\n|---|---|\n| Trondheim | Rain |', 'Trondheim'],
])('a mouse selects the text of %s', async (_, message, text) => {
    const {user, channel} = byName(app.chat);
    createPost(app.chat, user('ben'), {channel_id: channel('town-square').id, message});
    const ada = await app.signIn('ada', {isMobile: false, hasTouch: false});
    const {x = 0, y = 0, height = 0} = (await ada.getByText(text).boundingBox()) ?? {};
    // Pressed 12 pixels into the text and dragged 38 pixels to the right, in several steps, so
    // that the page sees a movement and not a click.
    await ada.mouse.move(x + 12, y + height / 2);
    await ada.mouse.down();
    await ada.mouse.move(x + 50, y + height / 2, {steps: 5});
    await ada.mouse.up();
    // A screen would open after the next frame.
    await sleep(300);
    // Every string contains the empty one, so without the word "nothing" the check would also pass
    // when no text is selected.
    expect(text).toContain(await ada.evaluate(() => String(getSelection()) || 'nothing'));
    expect(await ada.locator('[data-screen=Code], [data-screen=Table]').count()).toBe(0);
});

test('the address in a profile can be selected', async () => {
    const {user, channel} = byName(app.chat);
    const {id: channel_id} = channel('town-square');
    const post = createPost(app.chat, user('cleo'), {channel_id, message: 'Write to me.'});
    const ada = await app.signIn('ada');
    await ada.locator(`[data-item="${post.id}"]`).getByRole('button', {name: 'cleo'}).first().click();
    // Three clicks select the whole paragraph, which must not be prevented in the profile.
    await ada.getByText('cleo@example.org').click({clickCount: 3});
    expect(await ada.evaluate(() => String(getSelection()))).toContain('cleo@example.org');
});

test('a mouse selects the text of a message, a click ends that, and the next one opens the thread', async () => {
    const {user, channel} = byName(app.chat);
    const {id: channel_id} = channel('town-square');
    const {id: root_id} = createPost(app.chat, user('ben'), {channel_id, message: 'The code is 4711.'});
    createPost(app.chat, user('cleo'), {channel_id, root_id, message: 'Thank you!'});
    // With collapsed threads, the reply appears as "1 reply" below its root. The next message then
    // follows the root directly, and a selection can reach from one to the other.
    app.controls.changeConfig({CollapsedThreads: 'always_on'});
    createPost(app.chat, user('ben'), {channel_id, message: 'It changes tomorrow.'});
    const ada = await app.signIn('ada', {isMobile: false, hasTouch: false});
    const post = ada.getByTestId(`channel.post_list.post.${root_id}`);
    const message = post.getByText('The code is 4711.');
    // Measured once and used for all movements of the mouse below, so the messages must not move
    // in between.
    const {x = 0, y = 0, width = 0, height = 0} = (await message.boundingBox()) ?? {};
    const next = (await ada.getByText('It changes tomorrow.').boundingBox()) ?? {x: 0, y: 0};
    // From the gap beside the picture, where many people begin.
    await ada.mouse.move(x - 7, y + height / 2);
    await ada.mouse.down();
    // Longer than a long press.
    await sleep(600);
    await ada.mouse.move(next.x + width / 2, next.y + height / 2);
    await ada.mouse.up();
    // The selection crosses the border between two messages, and an empty line separates them in
    // the text.
    expect(await ada.evaluate(() => String(getSelection()))).toContain('4711.\n\nIt changes');
    expect(await ada.locator('[data-screen=PostOptions]').count()).toBe(0);

    // Selects the message backwards, from its last letter to the left beyond the first. The result
    // must be exactly its text, without anything from the picture or the author's name.
    const select = async () => {
        // A selection that is still there would be dragged or ended by the next press instead of
        // starting a new one.
        await ada.evaluate(() => getSelection()?.removeAllRanges());
        // From the edge, where a touch would open the menu.
        await ada.mouse.move(x + width - 1, y + height / 2);
        await ada.mouse.down();
        // Quickly, past the first letter, to the picture.
        await ada.mouse.move(x - 20, y + 4);
        await ada.mouse.up();
        expect(await ada.evaluate(() => String(getSelection()))).toBe('The code is 4711.');
    };
    await select();
    // A button inside the message works at once, even while text is selected.
    await post.getByText('1 reply').click();
    await ada.locator('[data-screen=Thread]').waitFor();
    await ada.goBack();
    // A trial click does everything except clicking: it waits until the message can be reached
    // again after the thread has closed.
    await message.click({trial: true});

    await select();
    // The right button leaves the selection to the browser's own menu, and opens neither the
    // thread nor the options.
    await message.click({button: 'right'});
    expect(await ada.evaluate(() => String(getSelection()))).toContain('code is 47');
    expect(await ada.locator('[data-screen=Thread], [data-screen=PostOptions]').count()).toBe(0);
    // At the edge, where the browser itself would keep the selection.
    await post.click({position: {x: 4, y: 4}});
    expect(await ada.evaluate(() => String(getSelection()))).toBe('');
    // Nothing is selected any more, so this click opens the thread.
    await message.click();
    // Letters typed while the thread opens don't go into the channel's draft.
    await ada.keyboard.type('Yes');
    await ada.locator('[data-screen=Thread]').waitFor();
    expect(await ada.getByTestId('channel.post_draft.post.input').inputValue()).toBe('');

    // `dispatchEvent` returns false if a listener has prevented the event. So true means that
    // copying or cutting is allowed.
    const canCopy = () =>
        ada.evaluate(() =>
            ['copy', 'cut'].map(type =>
                document.body.dispatchEvent(new Event(type, {bubbles: true, cancelable: true})),
            ),
        );
    expect(await canCopy()).toEqual([true, true]);
    // Such a script runs before those of the page, but only from the next load on, hence the
    // reload. It provides the managed configuration that the app reads.
    await ada.addInitScript(() => {
        const getManagedConfiguration = async () => ({copyAndPasteProtection: 'true'});
        const managed = Object.assign(new EventTarget(), {getManagedConfiguration});
        Object.defineProperty(navigator, 'managed', {value: managed});
    });
    await ada.reload();
    // The message shows that the app has started again. Before that, there might be no listener
    // yet, and the events would pass.
    await message.waitFor();
    expect(await canCopy()).toEqual([false, false]);
});

test('the full view of a part of a message closes when the message is deleted or the channel is lost', async () => {
    const {user, channel} = byName(app.chat);
    const [ada, budget] = [user('ada'), channel('budget')];
    const page = await app.signIn('ben');
    await openChannel(page, 'Budget');
    // Writes a new message with all three kinds of content and opens one of them. The wait for
    // closing is returned as a function, so that it starts after the caller has removed the
    // message or the channel.
    const openPart = async (screen: string, button: string) => {
        const file = addFile(app.chat, ada, budget, {name: 'plans.zip', content: Buffer.from('PK')});
        const post = createPost(app.chat, ada, {channel_id: budget.id, message: MESSAGE, file_ids: [file.id]});
        // "Oslo" is in every row of the table, so the first match is taken.
        await page.locator(`[data-item="${post.id}"]`).getByText(button).first().click();
        const view = page.locator(`[data-screen=${screen}]`);
        await view.waitFor();
        return {post, waitUntilClosed: () => view.waitFor({state: 'detached'})};
    };
    for (const [screen, button] of [
        ['Code', '+8 more lines'],
        ['Table', 'Oslo'],
        ['Gallery', 'plans.zip'],
    ] as const) {
        const {post, waitUntilClosed} = await openPart(screen, button);
        deletePost(app.chat, post);
        await waitUntilClosed();
    }
    // This time the message remains, and the view must close because the user is no longer in the
    // channel.
    const {waitUntilClosed} = await openPart('Gallery', 'plans.zip');
    leaveChannel(app.chat, user('ben'), budget, ada);
    await waitUntilClosed();
});

test('names all users only in the sentence where "2 others" was pressed, also after another channel', async () => {
    const {user, channel} = byName(app.chat);
    // Two people each add the same three users. The three messages of each are combined into a
    // sentence that names one user and ends in "2 others", so there are two such buttons.
    for (const by of [user('ada'), user('ben')]) {
        for (const added of [user('cleo'), user('dora'), user('lena')]) {
            postSystemMessage(app.chat, by, channel('planning'), addedMessage(added, by));
        }
    }
    const page = await app.signIn('ada');
    await openChannel(page, 'Planning');
    const others = page.getByRole('button', {name: '2 others'});
    await others.first().click();
    await openChannel(page, 'Budget');
    await openChannel(page, 'Planning');
    // Without `first()`, the wait accepts exactly one match. It fails if both sentences were
    // expanded, and also if the pressed one has collapsed again after the visit to the other
    // channel.
    await others.waitFor();
});
