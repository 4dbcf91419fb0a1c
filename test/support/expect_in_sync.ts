import assert from 'node:assert/strict';
import {setTimeout as sleep} from 'node:timers/promises';
import type {GlobalState} from '@/store/state';
import type {Chat} from '../../server/chat/chat';
import {describeAll} from './describe_state';
import {createExpectedState} from './expected_state';

/** After eight refused connections in a row, an app waits 24 seconds before the next. */
const MAX_WAIT_MS = 60_000;

/**
 * Waits until an app's state stays in sync with the server, and throws after a minute. `describe` returns the part of
 * the state to compare, and `when` begins the error message.
 */
export async function expectInSync(
    chat: Chat,
    {getState}: {getState: () => GlobalState},
    when: string,
    describe: (state: GlobalState) => object = describeAll,
): Promise<void> {
    const deadline = Date.now() + MAX_WAIT_MS;
    for (let matches = 0; matches < 3; ) {
        await sleep(10);
        try {
            assert.deepEqual(describe(getState()), describe(createExpectedState(chat, getState())));
            matches += 1;
        } catch (error) {
            if (Date.now() > deadline && error instanceof Error) {
                error.message = `${when}: ${error.message}`;
                throw error;
            }
            matches = 0;
        }
    }
}
