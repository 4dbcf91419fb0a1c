import {expect, it} from 'vitest';
import {startChat} from '../../../test/support/chat';
import {runHook} from '../../../test/support/run_hook';
import type {Source} from './source';
import {useSuggestions} from './use_suggestions';

const chat = await startChat();

/** Suggests the given items, and counts how often. */
function createSource(testID: string, items: string[], isExclusive?: boolean) {
    const source = {
        testID,
        isExclusive,
        count: 0,
        match: () => '',
        suggest: () =>
            async function* () {
                source.count += 1;
                yield [{items, row: () => ({title: ''}), complete: () => () => ({text: '', cursor: 0})}];
            },
    } satisfies Source & {count: number};
    return source;
}

it.each([
    [['bean'], 'app', 0],
    [[], 'server', 1],
])('asks the server only if the app has no suggestions of its own: %j', async (items, shown, count) => {
    const app = await chat.signIn('ada');
    const server = createSource('server', ['plant']);
    const sources = [createSource('app', items, true), server];
    const text = {before: '/garden ', after: ''};
    const suggestions = runHook(app, () => useSuggestions(sources, text, {}));
    await expect.poll(() => suggestions().testID).toBe(shown);
    expect(server.count).toBe(count);
});
