/*
 * Runs the same user journeys in WebKit and Firefox against a chat server that lives in the test's
 * own process. The browser signs in once as ada, and the tests then share its page, its session
 * and the server's data, so messages of one test are still there in the next. Tests write as ben
 * directly through the server's rules, act as ada through `page`, and check either the page or the
 * server's database. Most of them open the address again to start with a freshly loaded app.
 */
import {createServer} from 'node:http';
import type {AddressInfo} from 'node:net';
import {afterAll, beforeAll, describe, expect, test, vi} from 'vitest';
import {byName} from '../../server/chat/by_name';
import {viewChannel} from '../../server/chat/rules/channels/reading';
import {createPost} from '../../server/chat/rules/posts/posts';
import {PASSWORD} from '../../server/sample/small';
import {serveApp} from '../support/serve_app';
import {startFirefox, startWebKit} from './drivers';
import {pageOf} from './page';

/**
 * WebDriver gives keys without a character a code point in the private use area, so they can be
 * part of a typed text.
 */
const ENTER = '\uE007';
const ESCAPE = '\uE00C';
/**
 * The height in pixels of the line above the new messages.
 */
const LINE_HEIGHT = 32;
const LIST = '[data-screen=Channel] [data-scroller]';
const MORE_BUTTON = '[data-testid="channel.post_list.more_messages_button"]';
const BOX = '[data-testid="channel.post_draft.post.input"]';

// Each browser gets its own server. The callback awaits it before it registers the tests, so they
// can use `server` and the values derived from it directly.
describe.each([
    ['WebKit', startWebKit],
    ['Firefox', startFirefox],
])('in %s', async (name, startBrowser) => {
    const server = await serveApp();
    afterAll(server.close);
    // Set before the browser signs in, so that the app starts with this setting.
    server.controls.changeConfig({CollapsedThreads: 'always_on'});
    const {user, channel} = byName(server.chat);
    const townSquare = channel('town-square');
    const say = (message: string) => createPost(server.chat, user('ben'), {channel_id: townSquare.id, message});
    const sayOften = (count: number) => Array.from({length: count}, (_, index) => say(`Message ${index}.`));
    // Reads the last post in the database, whoever wrote it. A test that waits for ada's message
    // must not let ben write after it.
    const readNewestMessage = () => [...server.chat.db.posts.values()].at(-1)?.message;
    let page: ReturnType<typeof pageOf>;

    // The returned function closes the browser: Vitest calls what `beforeAll` returns after the
    // tests of this block.
    beforeAll(async () => {
        sayOften(200);
        const driver = await startBrowser();
        page = pageOf(driver);
        await page.open(server.url);
        await page.click('[name=username]');
        await page.type('ada');
        await page.click('[name=password]');
        await page.type(PASSWORD + ENTER);
        // The message box appears only after the sign-in, so the tests don't start on the login
        // screen.
        await page.find(BOX);
        return driver.close;
    });

    test('the list jumps to the new messages, and stays there while others arrive', async () => {
        // Leaves the app, so that it can't show the next messages as they arrive. They have to be
        // unread when it opens again.
        await page.open('about:blank');
        // Marks everything so far as read, which leaves just the 40 messages below as new.
        viewChannel(server.chat, user('ada'), townSquare);
        // Messages of the same millisecond count as read.
        await new Promise(resolve => setTimeout(resolve, 5));
        sayOften(40);
        await page.open(server.url);
        // Once the messages are loaded, the button slides in again.
        await page.click(`${MORE_BUTTON} button:first-child:not(:has([role=progressbar]))`);
        const {top} = await page.find(LIST);
        // The jump has ended when the line for new messages touches the upper edge of the list.
        await expect.poll(async () => (await page.find('[data-testid$=new_messages_line]')).top).toBe(top);
        // Picks the message 100 pixels below that edge, as the one that ada is reading. Its
        // position must hold while others arrive.
        const read = await page.run(
            y => document.elementFromPoint(200, y)?.closest('[data-item]')?.getAttribute('data-item'),
            top + 100,
        );
        const findPlace = async () => (await page.find(`[data-item="${read}"]`)).top;
        const place = await findPlace();
        // One message, a few, and a burst. The position is compared with the first one each time,
        // so small shifts would add up and show.
        for (const count of [1, 2, 25]) {
            const id = sayOften(count).at(-1)?.id;
            // Waits until the last of the messages is rendered. Before that, an unmoved list would
            // prove nothing.
            await expect
                .poll(() => page.run(css => document.querySelector(css) !== null, `[data-item="${id}"]`))
                .toBe(true);
            // The line moves down to the new message. Firefox then moves the list once, by the height of the line.
            expect(place - (await findPlace())).toBeOneOf(name === 'Firefox' ? [0, LINE_HEIGHT] : [0]);
        }
    });

    test('older messages load without moving the list', async () => {
        await page.open(server.url);
        await page.find(LIST);
        // Keeps the request for older messages unanswered, so that the position can be measured
        // before they arrive.
        server.controls.hold('GET /channels/:id/posts');
        const getHeight = () => page.run(css => document.querySelector(css)?.scrollHeight ?? 0, LIST);
        const read = await page.run(async css => {
            for (;;) {
                const list = document.querySelector(css);
                // `scrollTop` is 0 at the newest message and negative above it. With a
                // `scrollHeight` of 5,000 and a `clientHeight` of 700, the browser stops at
                // -4,300, and the check below gives 5,000 - 700 - 4,300 = 0.
                list?.scrollTo({top: -100_000});
                await new Promise(resolve => setTimeout(resolve, 500));
                // An answer from before the hold may have added messages above.
                const isAtTop = list && list.scrollHeight - list.clientHeight + list.scrollTop < 1;
                const row = document.elementFromPoint(200, 300)?.closest('[data-item]');
                // Without a message at that point, or with more content above, the loop scrolls
                // again.
                if (isAtTop && row) {
                    return row.getAttribute('data-item');
                }
            }
        }, LIST);
        // Both values are read while the answer is still held, and are the reference for the
        // checks after the release.
        const height = await getHeight();
        const {top} = await page.find(`[data-item="${read}"]`);
        server.controls.release('GET /channels/:id/posts');
        // Growth by more than 1,000 pixels shows that older messages were really added, not just
        // that a placeholder changed.
        await expect.poll(getHeight).toBeGreaterThan(height + 1000);
        expect((await page.find(`[data-item="${read}"]`)).top).toBe(top);
    });

    test('a long message stays in place while it expands', async () => {
        // 61 lines, enough for the message to be cut off and get a button that expands it.
        const {id} = say(`Long.${'\nAnd more.'.repeat(60)}`);
        await page.open(server.url);
        const button = `[data-item="${id}"] [aria-expanded]`;
        await page.find(button);
        // The whole measurement runs inside the page, as calls through the driver would be too
        // slow to see each frame.
        const distances = await page.run(async css => {
            const element = document.querySelector<HTMLElement>(css);
            const getTop = () => element?.closest('[data-item]')?.getBoundingClientRect().top ?? 0;
            const top = getTop();
            element?.click();
            const found: number[] = [];
            while (found.length < 30) {
                // After each frame.
                await new Promise(resolve => requestAnimationFrame(() => setTimeout(resolve)));
                found.push(Math.abs(getTop() - top));
                // A slow device skips the rest of the animation.
                const resumeAt = performance.now() + (found.length === 5 ? 400 : 0);
                // Blocks the page for 400 milliseconds after the fifth frame. Awaiting a timer
                // instead would let the animation go on. In the other rounds the loop ends at
                // once.
                while (performance.now() < resumeAt);
            }
            return found;
        }, button);
        // The largest shift in any of the 30 frames counts, so a short jump that corrects itself
        // fails too.
        expect(Math.max(...distances)).toBeLessThan(5);
    });

    test('a thread opens at its newest reply, and the channel below it stays rendered', async () => {
        const {id} = say('Which name?');
        const replies = Array.from({length: 40}, (_, index) =>
            createPost(server.chat, user('ben'), {
                channel_id: townSquare.id,
                root_id: id,
                message: `Idea ${index}.`,
            }),
        );
        await page.open(server.url);
        const inChannel = `[data-screen=Channel] [data-item="${id}"]`;
        await page.find(inChannel);
        // The mark exists only on this element. If the app rendered the message anew, it would be
        // gone, and the last step of the test would not find it.
        await page.run(css => document.querySelector(css)?.setAttribute('data-test-mark', ''), inChannel);
        await page.click(inChannel);
        await page.find(`[data-screen=Thread] [data-item="${replies.at(-1)?.id}"]`);
        // `checkVisibility` gives false for a hidden element, but the expression gives undefined
        // for a removed one, so this also checks that the message is still in the document.
        await expect.poll(() => page.run(css => document.querySelector(css)?.checkVisibility(), inChannel)).toBe(false);
        await page.run(() => history.back());
        await page.find(`${inChannel}[data-test-mark]`);
    });

    test('a message goes on after a look at another one', async () => {
        const {id} = say('Who has the key?');
        await page.open(server.url);
        await page.find(BOX);
        await page.type('Bring a');
        await page.click(`[data-item="${id}"] p`);
        await page.find('[data-testid="thread.post_draft.post.input"]');
        await page.type(ESCAPE);
        await page.find(BOX);
        // Nothing clicks the box before this, so the text arrives only if the box has the focus
        // again after the thread closes.
        await page.type(' pen');
        await page.click(`[data-item="${id}"] p`);
        await page.find('[data-testid="thread.post_draft.post.input"]');
        await page.type(ESCAPE);
        await page.find(BOX);
        // Sends the text after the second visit to the thread, which shows that both parts
        // survived.
        await page.type(ENTER);
        await expect.poll(readNewestMessage).toBe('Bring a pen');
    });

    test('the search has what was typed while it opened', async () => {
        await page.open(server.url);
        await page.find(BOX);
        // The click and the typing happen in one task, before the search screen can take over the
        // input. The app must therefore have added its textarea to the body by the time `click`
        // returns. `setRangeText` fires no input event, so the app has to read the value itself.
        await page.run(() => {
            document.querySelector<HTMLElement>('[data-testid="channel.search.button"]')?.click();
            const typedAhead = document.querySelector<HTMLTextAreaElement>('body > textarea');
            typedAhead?.focus();
            typedAhead?.setRangeText('tea');
        });
        const field = '[data-testid="search.search_bar.search.input"]';
        await expect
            .poll(() => page.run(css => document.querySelector<HTMLInputElement>(css)?.value, field))
            .toBe('tea');
    });

    test('a text that was typed just before opening another website is kept until it is sent', async () => {
        const text = 'This text is so long that a phone needs more than one line for it, as its screen is narrow.';
        // Gives null while there is no box, so that polling goes on until the app has rendered it.
        // `isFitting` tells whether the box has grown with its text.
        const readBox = () =>
            page.run(css => {
                const box = document.querySelector<HTMLTextAreaElement>(css);
                // Firefox rounds the height of some fonts up.
                return box && {text: box.value, isFitting: box.scrollHeight <= box.clientHeight + 1};
            }, BOX);
        await page.open(server.url);
        await page.click(BOX);
        await page.type(text);
        // The same server under another host name is another origin to the browser. It opens right
        // after the last key, so a save that waits for a pause in typing would come too late.
        await page.open(server.url.replace('localhost', '127.0.0.1'));
        await page.open(server.url);
        await expect.poll(readBox).toEqual({text, isFitting: true});
        await page.click(BOX);
        await page.type(ENTER);
        await expect.poll(readNewestMessage).toBe(text);
        // Loads the app once more after sending, to check that the stored draft is gone too and
        // not just the text in the box.
        await page.open(server.url);
        await page.find(BOX);
        expect(await readBox()).toEqual({text: '', isFitting: true});
    });

    test.runIf(name === 'Firefox')('a list is pasted without its indents, which would turn it into code', async () => {
        await page.open(server.url);
        await page.click(BOX);
        await page.run(css => {
            const clipboardData = new DataTransfer();
            clipboardData.setData('text/html', '<p>Bring:</p><ul><li>Cups<li>Spoons<ul><li>small</ul></ul>');
            clipboardData.setData('text/plain', 'Bring:\n\n    Cups\n    Spoons\n        small');
            // A plain event accepts `clipboardData` as an extra property. A dispatched paste
            // inserts nothing by itself, so the text in the box comes from the app's own handler.
            const event = new Event('paste', {bubbles: true, cancelable: true});
            document.querySelector(css)?.dispatchEvent(Object.assign(event, {clipboardData}));
        }, BOX);
        await page.type(ENTER);
        // The four spaces that both levels share are removed: "Cups" has none left, and "small"
        // keeps four of its eight. In Markdown, four spaces after an empty line would start a code
        // block.
        await expect.poll(readNewestMessage).toBe('Bring:\n\nCups\nSpoons\n    small');
    });

    test('a tap beside a dialog closes it', async () => {
        await page.open(`${server.url}/nowhere`);
        const {top} = await page.find('dialog');
        // 20 pixels above the dialog's upper edge, and so outside of it.
        await page.press(200, top - 20);
        await expect.poll(() => page.run(() => document.querySelector('dialog'))).toBe(null);
    });

    test('the app stays above a keyboard that covers the page', async () => {
        // Imitates a keyboard by changing what the visual viewport reports, and returns the edges
        // of the app's outermost element. It works on the page that the previous test has left
        // open.
        const show = (height: number, offsetTop: number) =>
            page.run(
                view => {
                    for (const [name, value] of Object.entries(view)) {
                        // An own property hides the browser's getter. It has to be configurable,
                        // as the next call defines it again. It lasts until another page is
                        // loaded.
                        Object.defineProperty(visualViewport, name, {value, configurable: true});
                    }
                    visualViewport?.dispatchEvent(new Event('resize'));
                    const {top = 0, bottom = 0} = document.querySelector('.nav-host')?.getBoundingClientRect() ?? {};
                    return {top, bottom};
                },
                {height, offsetTop},
            );
        const whole = await show(1000, 0);
        // A visible part of 400 pixels that starts at 300 ends at 700, and the app has to fill
        // exactly this part.
        expect(await show(400, 300)).toEqual({top: 300, bottom: 700});
        // Once the keyboard is gone, the app must return to its former size and place.
        expect(await show(1000, 0)).toEqual(whole);
    });

    test('the page of a command opens, in Safari with another tap', async () => {
        const load = vi.fn((_, answer) => answer.end());
        // Stands in for the help website and records each request. Without a port, `listen` takes
        // a free one, which the setting below passes on to the app.
        const site = createServer(load).listen();
        server.controls.changeConfig({HelpLink: `http://127.0.0.1:${(site.address() as AddressInfo).port}`});
        await page.open(server.url);
        await page.click(BOX);
        await page.type(`/docs ${ENTER}`);
        // WebKit shows a dialog first, and the page opens with the click on its last button.
        if (name === 'WebKit') {
            await page.click('dialog button:last-child');
        }
        // Checks for at least one request instead of exactly one, as a browser may also ask for
        // the site's icon.
        await expect.poll(() => load.mock.calls.length).toBeGreaterThan(0);
        site.close();
    });

    test.runIf(name === 'WebKit')('the page for single sign-on opens with the tap', async () => {
        // The page stays at the other address after this test. A test added below has to open
        // `server.url` again to be signed in.
        server.controls.changeConfig({EnableSignUpWithGitLab: 'true'});
        // The user is not signed in at this address.
        await page.open(server.url.replace('localhost', '127.0.0.1'));
        await page.click('[data-screen=LoginOptions] button');
        // Waits for the screen, so that its text is not read too early.
        await page.find('[data-screen=SSO] button');
        const text = await page.run(() => document.querySelector('[data-screen=SSO]')?.textContent);
        expect(text).toContain('Please use your browser');
    });
});
