import assert from 'node:assert/strict';
import {setTimeout as sleep} from 'node:timers/promises';
import type {GlobalState} from '@/store/state';
import type {Chat} from '../../server/chat/chat';
import {loadAnew} from './load_anew';
import {seeAll} from './see';

/** Milliseconds until the store must have caught up: after several failures, requests pause for some seconds. */
const PATIENCE = 20_000;

/** Waits until a user sees in a store what the server has, and until nothing comes after it. */
export async function expectSame(
    chat: Chat,
    {getState}: {getState: () => GlobalState},
    when: string,
    see: (state: GlobalState) => object = seeAll,
): Promise<void> {
    const deadline = Date.now() + PATIENCE;
    for (let calm = 0; calm < 3; ) {
        await sleep(10);
        try {
            assert.deepEqual(see(getState()), see(loadAnew(chat, getState())));
            calm += 1;
        } catch (error) {
            if (Date.now() > deadline && error instanceof Error) {
                error.message = `${when}: ${error.message}`;
                throw error;
            }
            calm = 0;
        }
    }
}
