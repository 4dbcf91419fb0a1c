/*
 * Runs the store together with its persistence on simulated devices, which are storages with
 * different names. A test usually starts the app with the sign-in actions, flushes, and starts it
 * again on the same device, so that what the second state shows has come through the storage.
 * Several tests overwrite the stored texts between two starts to imitate damage or an older
 * layout. The tests share the device counter and the fixtures, but each takes a new device, which
 * keeps their data apart.
 */
import {openStorage} from '@platform/storage';
import {describe, expect, it, vi} from 'vitest';
import type {CommandRecord} from '@/model/integrations';
import type {PostRecord} from '@/model/posts/types';
import type {Services} from '@/services';
import {getPostIdsInChannel} from '@/store/selectors/posts/posts';
import {getOrderedChannelIds} from '@/store/selectors/sidebar/legacy_sections';
import {Emitter} from '@/utils/emitter';
import {channel, member, user} from '../../test/support/channels';
import type {Action} from './actions';
import {joinParts} from './persistence/parts';
import {createKeyValueStorageAdapter} from './persistence/storage_adapter';
import type {GlobalState} from './state';
import {configureStore, waitForHydration} from './store';

let devices = 0;
/**
 * The first call returns `device 0`, the next `device 1`. Two tests with the same name would
 * restore each other's state.
 */
const newDevice = () => `device ${devices++}`;

/**
 * Reads under `root`, the default key of `configureStore`, and so sees what the persistor wrote: a
 * map from the place of a part to its JSON text.
 */
const readTexts = (device: string) => openStorage(device).read('root');

/**
 * Joins places and texts into one string, so a search also matches the name of a part, not just
 * its content.
 */
const storedText = async (device: string) => [...(await readTexts(device))].flat().join();

/** Starts the app on a device, and waits until the stored state is restored. */
async function start(device: string, ...early: Action[]) {
    // The services hold nothing but `events`; a thunk that needs another one would find it
    // undefined here.
    const {store, persistor} = configureStore(await createKeyValueStorageAdapter(device), {
        events: new Emitter(),
    } as Services);
    // These run before the wait for hydration, so they can reach the store while the stored state
    // is still loading. The last test depends on this order.
    early.forEach(store.dispatch);
    await new Promise<void>(resolve => waitForHydration(store, resolve));
    return {...store, ...persistor};
}

/**
 * The ids `town`, `hello`, `me` and `t` recur in the actions and expectations below, so they have
 * to change together.
 */
const town = channel('town');
const hello = {id: 'hello', channel_id: 'town', user_id: 'me', create_at: 1, update_at: 1, type: '', props: {}};
const page = {order: ['hello'], posts: {hello: hello as PostRecord}};

/**
 * Some tests replay this list on a store that started from damaged data, where it must lead to the
 * same screen as on an empty device.
 */
const signIn: Action[] = [
    {type: 'RECEIVED_ME', data: user('me')},
    {type: 'SELECT_TEAM', data: 't'},
    {type: 'RECEIVED_MY_CHANNELS_WITH_MEMBERS', data: {channels: [town], channelMembers: [member('town')]}},
    {type: 'SELECT_CHANNEL', data: 'town', extra: {channel: town, member: member('town'), teamId: 't'}},
    {type: 'RECEIVED_POSTS', data: page},
    {type: 'RECEIVED_POSTS_IN_CHANNEL', channelId: 'town', data: page, recent: true},
    {type: 'RECEIVED_PROFILE_IN_CHANNEL', data: {id: 'town', user_id: 'ann'}},
    {type: 'RECEIVED_PROFILE_WITHOUT_TEAM', data: {id: 'bob'}},
    {type: 'POST_DRAFT_CHANGED', channelId: 'town', draft: 'Half a sen'},
];

/**
 * The token is a recognizable text that the first test looks for in the storage, where it must not
 * appear.
 */
const command = (name: string) => ({id: name, trigger: name, token: 'secret'}) as CommandRecord;

/** The content of the channel screen and the sidebar. */
const shown = (state: GlobalState) => ({
    posts: getPostIdsInChannel(state, 'town'),
    sidebar: getOrderedChannelIds(state, null, {grouping: 'by_type'}).flatMap(({items}) => items),
});

describe('a restart', () => {
    it('restores the stored fields, and resets the others', async () => {
        const device = newDevice();
        const before = await start(device, ...signIn);
        // This action and the next two set fields that are expected to be back at their initial
        // values after the restart.
        before.dispatch({type: 'typing', data: {id: 'town', userId: 'ann', now: 1}});
        before.dispatch({type: 'SET_CHANNEL_REFRESHING', loading: true});
        before.dispatch({type: 'SET_PROFILE_IMAGE_URI', imageUri: 'blob:lake'});
        // The second command has no id, and its trigger is also an inherited property of plain
        // objects, so a careless lookup by name would find something that was never stored.
        before.dispatch({type: 'RECEIVED_COMMANDS', data: [command('deploy'), {...command('constructor'), id: ''}]});
        before.dispatch({type: 'WEBSOCKET_SUCCESS', timestamp: 7});
        // Without the flush, the throttled write could still be pending when the storage is read.
        await before.flush();
        expect(await storedText(device)).not.toContain('secret');

        const {entities, views, websocket, app} = (await start(device)).getState();
        expect(shown({entities, views} as GlobalState)).toEqual({posts: ['hello'], sidebar: ['town']});
        // JSON has no sets, so equality with a `Set` shows that restoring rebuilds them rather
        // than leaving lists or records.
        expect(entities.users.profilesInChannel.town).toEqual(new Set(['ann']));
        expect(entities.users.profilesWithoutTeam).toEqual(new Set(['bob']));
        expect([entities.typing, views.user.profileImageUri]).toEqual([{}, '']);
        expect(views.channel).toMatchObject({refreshing: false, drafts: {town: {draft: 'Half a sen'}}});
        // The connection itself does not survive: 7 returns as the time of the last connection and
        // also stands for the time of the last disconnection.
        expect(websocket).toEqual({connected: false, lastConnectAt: 7, lastDisconnectAt: 7});
        expect(app.previousVersion).toBe(app.version);
    });

    it('writes changes after a delay, and a sign-out immediately', async () => {
        const device = newDevice();
        const {dispatch} = await start(device, ...signIn);
        dispatch({type: 'SEARCH_DRAFT_CHANGED', text: 'Read it'});
        // There is no flush here, so the text can only arrive through the throttled write, by
        // default after 100 ms.
        await expect.poll(() => storedText(device)).toContain('Read it');

        // The storage is read right after this dispatch, without a flush or polling, so a purge
        // that waited for the throttle would fail the test.
        dispatch({type: 'offline_store_purge', data: {views: {selectServer: {serverUrl: 'https://chat.example'}}}});
        const text = await storedText(device);
        expect(text).toContain('https://chat.example');
        expect(text).not.toContain('hello');
    });

    it('deletes the data of a user who signs out right after it', async () => {
        const device = newDevice();
        await (await start(device, ...signIn)).flush();
        // This second start has only restored the data and changed nothing since, so the purge
        // must delete what an earlier run wrote.
        (await start(device)).dispatch({type: 'offline_store_purge', data: {}});
        expect(await storedText(device)).not.toContain('hello');
    });

    // The first entry of a row only completes the title, hence the ignored `_`. The texts go from
    // unparsable JSON to valid JSON whose slices have the wrong types.
    it.each([
        ['invalid JSON', '{"entities":{"use'],
        ['a list', '[]'],
        ['invalid slices', '{"entities":null,"views":null,"errors":null,"app":null,"websocket":3}'],
        ['another version', '{"entities":{"posts":[],"users":{"profiles":"x"},"news":{}},"views":{"channel":[]}}'],
    ])('works with a stored state that is %s', async (_, text) => {
        const device = newDevice();
        await openStorage(device).replace('root', new Map([['', text]]));
        const {getState, dispatch} = await start(device);
        // Starting without an error is not enough: the reducers must also be able to work on
        // whatever was kept of the damaged state.
        signIn.forEach(dispatch);
        expect(shown(getState())).toEqual({posts: ['hello'], sidebar: ['town']});
    });

    it('reads the single text that earlier versions stored', async () => {
        const device = newDevice();
        await (await start(device, ...signIn)).flush();
        // Builds the older layout from a current one: each part is parsed, `joinParts` merges them
        // into one state, and that is stored as a single text.
        const parts = [...(await readTexts(device))].map(([place, text]) => [place, JSON.parse(text)] as const);
        await openStorage(device).replace('root', new Map([['', JSON.stringify(joinParts(new Map(parts)))]]));
        const restarted = await start(device);
        expect(shown(restarted.getState())).toEqual({posts: ['hello'], sidebar: ['town']});
        await restarted.flush();
        // The flush after the restart must have replaced the single text by parts; the third start
        // then proves that these parts are complete.
        expect((await readTexts(device)).has('')).toBe(false);
        expect(shown((await start(device)).getState())).toEqual({posts: ['hello'], sidebar: ['town']});
    });

    // Each row has a title, a place, its damaged value and the expected posts. Losing only the
    // post leaves the channel an empty list, while losing the list itself gives null. In the last
    // row the old value is converted and the posts are unaffected.
    it.each([
        ['a missing post', 'entities/posts/posts', {hello: null}, []],
        ['a record instead of a list', 'entities/posts/postsInChannel', {town: {}}, null],
        ['the single last channel of earlier versions', 'views/team/lastChannelForTeam', {t: 'town'}, ['hello']],
    ])('restores the other fields if one contains %s', async (_, place, damaged, posts) => {
        const device = newDevice();
        await (await start(device, ...signIn)).flush();
        const texts = await readTexts(device);
        // Guards the table above: if a place were renamed, the damaged text would land in an
        // unused part and the test would prove nothing.
        expect(texts.has(place)).toBe(true);
        await openStorage(device).replace('root', texts.set(place, JSON.stringify(damaged)));
        const {getState, dispatch} = await start(device);
        expect(shown(getState())).toEqual({posts, sidebar: ['town']});
        signIn.forEach(dispatch);
        // The list contains `town` once, although the replayed actions select that channel again.
        expect(getState().views.team.lastChannelForTeam).toEqual({t: ['town']});
    });

    it('removes damaged drafts and unsent messages, and keeps the others', async () => {
        const device = newDevice();
        await (await start(device, ...signIn)).flush();
        // Names combine a kind and an id. `late` has broken file fields but a usable post, and the
        // draft of `books` is intact, so these two must survive among the damaged entries.
        const stored = Object.entries({
            'unsentPosts/empty': {},
            'unsentPosts/late': {post: {...hello, id: 'late', file_ids: 3}, files: null},
            'channelDrafts/town': {draft: 5, files: [null]},
            'channelDrafts/books': {draft: 'Half a sen'},
            'threadDrafts/hello': [],
            'formTexts/profile': {nickname: {}},
            'recentSearches/t': {terms: 'seeds'},
            'settings/recentEmojis': 'cake',
        }).map(([name, value]): [string, string] => [name, JSON.stringify(value)]);
        await openStorage(device).merge('user me', new Map(stored));

        const {getState, dispatch} = await start(device);
        const {entities, views} = getState();
        // The message is kept in spite of its file fields, and is marked as failed.
        expect(entities.posts.posts.get('late')).toMatchObject({failed: true});
        expect(views.channel.drafts).toMatchObject({books: {draft: 'Half a sen'}});
        dispatch({type: 'POST_DRAFT_CHANGED', channelId: 'town', draft: 'Next'});
        const readText = async () => [...(await openStorage(device).read('user me'))].join();
        // Once the new draft is in the storage, a write has taken place, so the check below does
        // not run too early.
        await expect.poll(readText).toContain('Next');
        expect(await readText()).not.toContain('unsentPosts/empty');
    });

    it('writes only the changed parts', async () => {
        const device = newDevice();
        const {dispatch, flush} = await start(device, ...signIn);
        await flush();
        // Replaces each text by a marker that is valid JSON. A part that is written again loses
        // its marker, which reveals exactly which parts were touched.
        const marked = new Map([...(await readTexts(device))].map(([place]) => [place, '"untouched"']));
        await openStorage(device).replace('root', marked);

        // Neither typing nor statuses may cause a write, even with a flush.
        dispatch({type: 'typing', data: {id: 'town', userId: 'ann', now: 1}});
        dispatch({type: 'RECEIVED_STATUSES', data: [{user_id: 'ann', status: 'away'}]});
        await flush();
        expect(await readTexts(device)).toEqual(marked);

        dispatch({type: 'RECEIVED_NEW_POST', data: {...hello, id: 'bye', create_at: 2} as PostRecord});
        await flush();
        const changed = [...(await readTexts(device))].filter(([, text]) => text !== '"untouched"');
        expect(changed.map(([place]) => place)).toEqual(['entities/posts/posts', 'entities/posts/postsInChannel']);
    });
});

it('deletes the old parts of a long map that has become short', async () => {
    const device = newDevice();
    const names = (count: number) => ({
        names: new Map(Array.from({length: count}, (_, index) => [`id${index}`, index])),
    });
    await (await createKeyValueStorageAdapter(device)).setItem('root', names(100));
    const restarted = await createKeyValueStorageAdapter(device);
    // A new adapter did not make the first write itself, so it reads the stored parts before it
    // replaces them. A part left over from the 100 entries would bring back ids beyond `id0`.
    await restarted.getItem('root');
    await restarted.setItem('root', names(1));
    // The map returns as a plain object, because the adapter does not rebuild maps.
    expect(await (await createKeyValueStorageAdapter(device)).getItem('root')).toEqual({names: {id0: 0}});
});

it('waits before it repeats a failed write, because the storage may be full', async () => {
    const storage = await createKeyValueStorageAdapter(newDevice());
    const setItem = vi.spyOn(storage, 'setItem').mockRejectedValue(new Error('Full'));
    const {store} = configureStore(storage, {events: new Emitter()} as Services);
    // The first attempt needs no dispatch: starting on a new device already leads to a write,
    // which fails.
    await expect.poll(() => setItem.mock.calls.length).toBe(1);
    // From here on, time passes only through `advanceTimersByTimeAsync`, so the minute below takes
    // no real time.
    vi.useFakeTimers();
    for (const text of ['a', 'b', 'c']) {
        store.dispatch({type: 'SEARCH_DRAFT_CHANGED', text});
        // One second is ten times the default throttle of 100 ms, so without the longer wait each
        // of the three changes would have caused another attempt.
        await vi.advanceTimersByTimeAsync(1000);
    }
    expect(setItem).toHaveBeenCalledTimes(1);
    await vi.advanceTimersByTimeAsync(60_000);
    expect(setItem).toHaveBeenCalledTimes(2);
    vi.useRealTimers();
});

it('applies actions that were dispatched before the stored state was restored', async () => {
    const device = newDevice();
    await (await start(device, ...signIn)).flush();
    // The stored team is `t`. Finding it instead of `New` would mean that hydration had
    // overwritten the earlier action.
    const {getState} = await start(device, {type: 'SELECT_TEAM', data: 'New'});
    expect(getState().views.team.lastTeamId).toBe('New');
});
