import type {Page} from 'playwright-core';
import {byName} from '../../server/chat/by_name';
import {asSeenByOthers} from '../../server/chat/rules/users/users';
import type {Bench} from './bench';
import {write} from './composer';
import {median} from './main_thread';
import {change} from './message_list';

/** Ada writes in a channel of which everybody is known to be a member. */
async function enterCrowd({ada, chat, people}: Bench) {
    const {page, mainThread} = await ada();
    const {id} = byName(chat).channel('town-square');
    const data = people.map(person => asSeenByOthers(chat, person));
    await change(page, [{type: 'RECEIVED_PROFILES_LIST_IN_CHANNEL', id, data}]);
    const box = page.getByTestId('channel.post_draft.post.input');
    await box.fill('');
    await mainThread.settle();
    return {page, mainThread, box};
}

/** Milliseconds from a text that is written to the frame that shows suggestions for it. */
const suggest = (page: Page, text: string): Promise<number> =>
    page.evaluate(async written => {
        const begun = performance.now();
        document.execCommand('insertText', false, written);
        do {
            await new Promise(requestAnimationFrame);
            await new Promise(resolve => setTimeout(resolve));
        } while (!document.querySelector('[role=option]'));
        return performance.now() - begun;
    }, text);

export async function suggestPeople(bench: Bench): Promise<number> {
    const {page, mainThread, box} = await enterCrowd(bench);
    const times: number[] = [];
    for (let run = 0; run < 9; run++) {
        await box.focus();
        times.push(await suggest(page, '@a'));
        await mainThread.settle();
        await box.fill('');
    }
    return median(times);
}

/** Everybody is called so: the suggestions stay open. */
export async function letterWithSuggestions(bench: Bench): Promise<number> {
    const {page, box} = await enterCrowd(bench);
    await box.fill('@');
    const time = await write(page, box, [...'first last']);
    await box.fill('');
    return time;
}
