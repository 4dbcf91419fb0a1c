import type {Page} from 'playwright-core';
import {byName} from '../../server/chat/by_name';
import {toPublicRecord} from '../../server/chat/rules/users/users';
import type {Bench} from './bench';
import {measureTyping} from './composer';
import {median} from './main_thread';
import {dispatchAndRender} from './message_list';

/** Stores all users as members of Ada's open channel, so that they are suggested. */
async function addChannelMembers({ada, chat, people}: Bench) {
    const {page, mainThread} = await ada();
    const {id} = byName(chat).channel('town-square');
    const data = people.map(person => toPublicRecord(chat, person));
    await dispatchAndRender(page, [{type: 'RECEIVED_PROFILES_LIST_IN_CHANNEL', id, data}]);
    const box = page.getByTestId('channel.post_draft.post.input');
    await box.fill('');
    await mainThread.settle();
    return {page, mainThread, box};
}

/** Enters a text, and returns the milliseconds until the frame that shows suggestions for it. */
const measureSuggestions = (page: Page, text: string): Promise<number> =>
    page.evaluate(async written => {
        const begun = performance.now();
        document.execCommand('insertText', false, written);
        do {
            await new Promise(requestAnimationFrame);
            await new Promise(resolve => setTimeout(resolve));
        } while (!document.querySelector('[role=option]'));
        return performance.now() - begun;
    }, text);

/** Measures the milliseconds from "@a" to the suggestions, in a channel with 5,000 members. */
export async function suggestPeople(bench: Bench): Promise<number> {
    const {page, mainThread, box} = await addChannelMembers(bench);
    const times: number[] = [];
    for (let run = 0; run < 9; run++) {
        await box.focus();
        times.push(await measureSuggestions(page, '@a'));
        await mainThread.settle();
        await box.fill('');
    }
    return median(times);
}

/**
 * Measures the milliseconds from a key to its letter while users are suggested. All of them are called "First Last".
 */
export async function letterWithSuggestions(bench: Bench): Promise<number> {
    const {page, box} = await addChannelMembers(bench);
    await box.fill('@');
    const time = await measureTyping(page, box, [...'first last']);
    await box.fill('');
    return time;
}
