import type {Locator} from 'playwright-core';
import {createPost} from '../../server/chat/rules/posts/posts';
import {openDrawer} from '../support/drawer';
import type {Bench} from './bench';
import {measureTyping} from './composer';
import {median} from './main_thread';
import {createPosts, dispatchAndRender} from './message_list';

/** Taps an element, and returns the milliseconds until the frame that shows an element for the selector. */
const measureTap = (element: Locator, selector: string): Promise<number> =>
    element.evaluate(async (button: HTMLElement, wanted) => {
        button.dispatchEvent(new PointerEvent('pointerdown', {bubbles: true}));
        const begun = performance.now();
        button.click();
        do {
            await new Promise(requestAnimationFrame);
            await new Promise(resolve => setTimeout(resolve));
        } while (!document.querySelector(wanted));
        return performance.now() - begun;
    }, selector);

/** Measures the milliseconds from a press on the menu button to the first frame of the drawer. */
export async function beginDrawer({ada}: Bench): Promise<number> {
    const {page, mainThread} = await ada();
    const times: number[] = [];
    for (let run = 0; run < 9; run++) {
        await mainThread.settle();
        times.push(await measureTap(page.getByRole('button', {name: 'Channels and teams'}), '.nav-menu[data-open]'));
        // After a key, the app would focus the text box, as for users of a physical keyboard.
        await page.goBack();
        await page.locator('.nav-menu[data-open]').waitFor({state: 'detached'});
    }
    return median(times);
}

/** Measures the milliseconds from a key to its letter in the drawer's search field. */
export async function searchDrawer({ada}: Bench): Promise<number> {
    const {page, mainThread} = await ada();
    // The app ignores a tap right after another one, as the second half of a double tap.
    await mainThread.settle();
    await openDrawer(page);
    const field = page.getByTestId('main_sidebar.search_bar.search.input');
    await field.click();
    await mainThread.settle();
    const time = await measureTyping(page, field);
    await field.fill('');
    await page.keyboard.press('Escape');
    await page.keyboard.press('Escape');
    await page.locator('.nav-menu[data-open]').waitFor({state: 'detached'});
    return time;
}

/**
 * Measures the milliseconds from a press to a stored thread of 200 replies. The first run is not counted, because it loads the
 * thread from the server.
 */
export async function openThread({ada, chat, people, postMessage}: Bench): Promise<number> {
    const {page, mainThread} = await ada();
    const name = await page.locator('[data-screen=Channel] h1').innerText();
    const [channel] = [...chat.db.channels.values()].filter(({display_name}) => display_name === name.trim());
    const root = postMessage(channel?.id ?? '', 'Two hundred have something to say.');
    let last = root;
    for (const author of people.slice(0, 200)) {
        last = createPost(chat, author, {channel_id: root.channel_id, root_id: root.id, message: 'So have I.'});
    }
    const post = page.getByTestId(`channel.post_list.post.${last.id}`);
    const times: number[] = [];
    for (let run = 0; run < 6; run++) {
        await mainThread.settle();
        times.push(await measureTap(post, '[data-screen=Thread] [data-item]'));
        await mainThread.settle();
        await page.goBack();
        await page.locator('[data-screen=Thread]').waitFor({state: 'detached'});
    }
    return median(times.slice(1));
}

/** Measures the milliseconds from a key to its letter in the search for messages. */
export async function searchKey({ada}: Bench): Promise<number> {
    const {page, mainThread} = await ada();
    await page.getByRole('button', {name: 'Search'}).first().click();
    const field = page.getByTestId('search.search_bar.search.input');
    await field.focus();
    await mainThread.settle();
    const time = await measureTyping(page, field);
    await page.getByTestId('search.search_bar.search.cancel.button').click();
    await field.waitFor({state: 'detached'});
    return time;
}

/** Measures the milliseconds for drawing 60 found messages. */
export async function drawResults(bench: Bench): Promise<number> {
    const {page, mainThread} = await bench.ada();
    await page.getByRole('button', {name: 'More Options'}).click();
    await page.getByText('Recent Mentions').click();
    await mainThread.settle();
    const data = createPosts(bench, bench.channels[10]?.id ?? '', 1, 60);
    const times: number[] = [];
    for (let run = 0; run < 7; run++) {
        await dispatchAndRender(page, [{type: 'REMOVE_SEARCH_POSTS'}]);
        await mainThread.settle();
        times.push(
            await dispatchAndRender(page, [
                {type: 'RECEIVED_POSTS', data},
                {type: 'RECEIVED_SEARCH_POSTS', data},
            ]),
        );
    }
    await page.goBack();
    return median(times);
}
