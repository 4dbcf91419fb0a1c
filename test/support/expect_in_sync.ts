import assert from 'node:assert/strict';
import {setTimeout as sleep} from 'node:timers/promises';
import type {GlobalState} from '@/store/state';
import type {Chat} from '../../server/chat/chat';
import {describeAll} from './describe_state';
import {createExpectedState} from './expected_state';

/**
 * Takes at least 30 seconds: after eight refused connections in a row, an app waits 24 seconds before the next. A busy
 * machine takes longer for the comparisons, too, and not only for what they wait for.
 */
const MAX_COMPARISONS = 3000;

/**
 * Waits until an app's state stays in sync with the server, and throws if it doesn't come to that. `describe` returns the
 * part of the state to compare, and `when` begins the error message.
 */
export async function expectInSync(
    chat: Chat,
    {getState}: {getState: () => GlobalState},
    when: string,
    describe: (state: GlobalState) => object = describeAll,
): Promise<void> {
    for (let matches = 0, comparisons = 1; matches < 3; comparisons += 1) {
        await sleep(10);
        try {
            assert.deepEqual(describe(getState()), describe(createExpectedState(chat, getState())));
            matches += 1;
        } catch (error) {
            if (comparisons >= MAX_COMPARISONS && error instanceof Error) {
                error.message = `${when}: ${error.message}`;
                throw error;
            }
            matches = 0;
        }
    }
}
