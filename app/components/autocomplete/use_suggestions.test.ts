/*
 * Runs `useSuggestions` against a chat server started for the tests and checks which suggestions
 * it returns, from which source and in which order. Each test signs in, builds its array of
 * sources once and polls the hook's result, because suggestions arrive asynchronously. The array
 * has to stay the same between renders: the hook's effect depends on its identity, so a new one
 * would start the loading again.
 */
import {expect, it, onTestFinished, vi} from 'vitest';
import {byName} from '../../../server/chat/by_name';
import {joinTeam} from '../../../server/chat/rules/teams';
import {createUser} from '../../../server/chat/rules/users/users';
import {PASSWORD} from '../../../server/sample/small';
import {startChat} from '../../../test/support/chat';
import {runHook} from '../../../test/support/run_hook';
import {atMentionSuggestions} from './at_mention_suggestions';
import type {Source} from './source';
import {useSuggestions} from './use_suggestions';

/**
 * All tests here share this one chat, so a user whom one test adds or alters may still be there in
 * a later one.
 */
const chat = await startChat();

/** Suggests the given items, and counts how often. */
function createSource(testID: string, items: string[], isExclusive?: boolean) {
    const source = {
        testID,
        isExclusive,
        count: 0,
        // Any string counts as a match, as the hook skips a source only for null, so `suggest`
        // runs whatever the text is.
        match: () => '',
        suggest: () =>
            async function* () {
                // The body of a generator starts with the first iteration, so a source that the
                // hook never loads keeps a count of 0.
                source.count += 1;
                // With no `items`, this is still a section, but the hook counts a source as having
                // suggestions only if a section has items.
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
    // The exclusive source comes first, so the hook awaits it before it goes on. With "bean", the
    // server's source is never loaded; with an empty list, it is loaded once.
    const sources = [createSource('app', items, true), server];
    const text = {before: '/garden ', after: ''};
    const suggestions = runHook(app, () => useSuggestions(sources, text, {}));
    await expect.poll(() => suggestions().testID).toBe(shown);
    expect(server.count).toBe(count);
});

it('shows members who arrive while the user types, but moves no suggestion under the finger after that', async () => {
    const app = await chat.signIn('ada');
    // Only these two are faked, so the test decides when the hook's 200 ms of typing are over,
    // while `setImmediate` below still works.
    vi.useFakeTimers({toFake: ['setTimeout', 'clearTimeout']});
    onTestFinished(() => void vi.useRealTimers());
    const sources = [atMentionSuggestions];
    const text = {before: '@a', after: ''};
    /** Returns a function that returns the titles of the sections with suggestions. */
    const typeIn = (channelId: string) => {
        const suggestions = runHook(app, () => useSuggestions(sources, text, {channelId}));
        return () => suggestions().sections.flatMap(({title, items}) => (items.length ? title : []));
    };
    const {channel} = byName(chat.chat);
    const [members, others] = ['suggestion.mention.members', 'suggestion.mention.special'];
    chat.controls.hold('GET /users/autocomplete');
    await expect.poll(typeIn(channel('planning').id)).toEqual([members, others]);

    chat.controls.hold('GET /users');
    const {id} = channel('budget');
    const getTitles = typeIn(id);
    await expect.poll(getTitles).toEqual([others]);
    // Ends the debounce while the members are still held back, so they arrive too late to be
    // shown.
    vi.advanceTimersByTime(200);
    chat.controls.release('GET /users');
    await app.until(({entities}) => entities.users.profilesInChannel[id]);
    // Gives pending promise callbacks time to run. Otherwise the unchanged titles might only mean
    // that the hook had not yet reacted.
    await new Promise(setImmediate);
    expect(getTitles()).toEqual([others]);
});

it('suggests users whose username begins with the term first, then those whose last name does', async () => {
    const {team, channel} = byName(chat.chat);
    // For "to", "tom" matches at the start of the username, "van Tôl" in a later word of the last
    // name and despite the accent, and "anton" only in the middle. They are created in the reverse
    // of the expected order, so that order can't pass by chance.
    for (const [username, last_name] of [
        ['anton', 'Berg'],
        ['kim', 'van Tôl'],
        ['tom', 'Baker'],
    ] as const) {
        joinTeam(chat.chat, createUser(chat.chat, {username, last_name, password: PASSWORD}), team('alpha'));
    }
    const app = await chat.signIn('ada');
    const channelId = channel('town-square').id;
    const sources = [atMentionSuggestions];
    const suggestions = runHook(app, () => useSuggestions(sources, {before: '@to', after: ''}, {channelId}));
    const getUsernames = () => suggestions().sections.flatMap(({items}) => items.map(item => Object(item).username));
    await expect.poll(getUsernames).toEqual(['tom', 'kim', 'anton']);
});

it.each([
    ['@her', 'here'],
    ['@chan', 'channel'],
    ['@cl', 'cleo'],
])('suggests a name that begins with the term first: %s gives %s', async (before, expected) => {
    const {user, channel} = byName(chat.chat);
    // A member of the channel, unlike Cleo.
    Object.assign(user('gil'), {first_name: 'Walther', last_name: 'Sinclair'});
    const app = await chat.signIn('ada');
    const channelId = channel('planning').id;
    const sources = [atMentionSuggestions];
    const suggestions = runHook(app, () => useSuggestions(sources, {before, after: ''}, {channelId}));
    // Special mentions are plain strings and users are records. `Object` lets `username` be read
    // from either, and from undefined while nothing has arrived.
    const getFirst = () => suggestions().sections.flatMap(({items}) => items)[0];
    await expect.poll(() => Object(getFirst()).username ?? getFirst()).toBe(expected);
});
