/*
 * Runs the loading actions against a test server and compares the store with what the server
 * holds. Many tests change something while a request is under way, or between two loads, since the
 * stored list must stay complete and current even if answers are late, partial or out of order.
 * Posts written with `createOnServer` bypass the actions of the client, which makes them missed
 * posts that a later load has to find.
 */
import {afterEach, expect, it, vi} from 'vitest';
import {createPost} from '@/actions/posts/send_post';
import type {PostRecord} from '@/model/posts/types';
import {getConfig} from '@/store/selectors/config';
import {getPost, getPostIdsInChannel} from '@/store/selectors/posts/posts';
import {getUserByUsername} from '@/store/selectors/users/users';
import {byName} from '../../../../server/chat/by_name';
import {createPost as createOnServer, deletePost as deleteOnServer} from '../../../../server/chat/rules/posts/posts';
import {startChat} from '../../../../test/support/chat';
import {enterChannel} from '../../../../test/support/enter_channel';
import {meanwhile} from '../../../../test/support/meanwhile';
import {postDeleted, receivedNewPosts} from '../action_creators';
import {loadPostsIfNecessaryWithRetry, refreshChannelWithRetry} from './load_channel_posts';
import {loadOlderPosts} from './load_older_posts';
import {getPostsAround, getPostThread} from './load_posts';
import {loadUnreadChannelPosts} from './load_unread_channels';

/**
 * All tests share this server, so posts written by one are still there for the next. The count of
 * 7 in the first test holds only because no test has written to that channel before.
 */
const chat = await startChat();
const HOUR = 3_600_000;

// Puts the real `Date.now` back, which one test moves ahead by an hour.
afterEach(() => vi.restoreAllMocks());

it('stores posts together with the profiles and statuses of their authors', async () => {
    const ada = await enterChannel(await chat.signIn('ada'), 'budget');
    const planning = Object.values(ada.getState().entities.channels.channels).find(({name}) => name === 'planning');
    const states: unknown[] = [];
    // Records what is stored at each change. A single entry shows that posts, profiles and
    // statuses arrive in one change. If the posts came first, there would be an earlier entry
    // without a status.
    ada.subscribe(() => {
        const ids = getPostIdsInChannel(ada.getState(), planning?.id ?? '');
        const ben = getUserByUsername(ada.getState(), 'ben');
        states.push([ids?.length, ben && ada.getState().entities.users.statuses.get(ben.id)]);
    });
    await ada.dispatch(refreshChannelWithRetry(planning?.id ?? ''));
    expect(states).toEqual([[7, 'offline']]);
});

it('keeps statuses that change while posts are loaded', async () => {
    const ada = await enterChannel(await chat.signIn('ada'), 'budget');
    const {users} = chat.chat.db;
    const data = Array.from(users.keys(), id => ({user_id: id, status: 'away'}));
    // The statuses change while the request for them is under way. Its answer is then out of date
    // and must not replace `away`.
    meanwhile(ada, () => ada.dispatch({type: 'RECEIVED_STATUSES', data}), '/users/status/ids');
    await ada.dispatch(refreshChannelWithRetry(byName(chat.chat).channel('planning').id));
    expect(new Set(ada.getState().entities.users.statuses.values())).toEqual(new Set(['away']));
});

it('loads a post with the posts around it', async () => {
    const ada = await enterChannel(await chat.signIn('ada'), 'planning');
    const {id} = ada.find('Monday is fine.');
    const {data} = await ada.dispatch(getPostsAround(ada.channelId, id, {perPage: 1}));
    // One post on each side of the requested one, with the newest first.
    expect(data?.order.map(postId => data.posts[postId]?.message)).toEqual([
        'I booked the large room.',
        'Monday is fine.',
        'Shall we meet on Monday?',
    ]);
});

it('lists no replies if threads are collapsed while posts are loaded', async () => {
    const ben = await chat.signIn('ben');
    const {id} = byName(chat.chat).channel('planning');
    const config = {...getConfig(ben.getState()), CollapsedThreads: 'always_on'};
    // The request was made while replies were still listed in the channel, so the setting has to
    // be applied again when the answer is stored.
    meanwhile(ben, () => ben.dispatch({type: 'CLIENT_CONFIG_RECEIVED', data: config}), '/posts');
    await ben.dispatch(loadPostsIfNecessaryWithRetry(id));
    const posts = getPostIdsInChannel(ben.getState(), id)?.map(postId => getPost(ben.getState(), postId));
    // Without this, an empty list would pass the next check.
    expect(posts?.length).toBeGreaterThan(0);
    expect(posts?.filter(post => post?.root_id)).toEqual([]);
});

it('shows that there are older posts after a refresh that leaves a gap', async () => {
    const ada = await enterChannel(await chat.signIn('ada'), 'off-topic');
    expect(ada.getState().views.channel.loadMorePostsVisible).toBe(false);
    const {user} = byName(chat.chat);
    for (let count = 0; count < 61; count++) {
        createOnServer(chat.chat, user('ben'), {channel_id: ada.channelId, message: `${count}`});
    }
    // The page ends before it reaches the posts that were stored earlier. The channel must then
    // offer older posts, although it had none to offer before.
    await ada.dispatch(refreshChannelWithRetry(ada.channelId));
    expect(ada.getState().views.channel.loadMorePostsVisible).toBe(true);
});

it('leaves no gap if the server sends only some of many missed posts', async () => {
    const ada = await enterChannel(await chat.signIn('ada'), 'budget');
    // The failed post stays in the store as the newest one. It must not count as received, or the
    // load would ask only for changes after it.
    chat.controls.fail('POST /posts', 400);
    await ada.dispatch(createPost({channel_id: ada.channelId, message: 'Not sent'}));
    const {user} = byName(chat.chat);
    const missed = Array.from({length: 300}, (_, index) =>
        createOnServer(chat.chat, user('ben'), {channel_id: ada.channelId, message: `${index}`}),
    );
    // Makes the connection newer than the last load. The posts received next, 200 to 299, then
    // don't prove that 0 to 199 arrived too, and the load asks for changes since the earlier load.
    ada.dispatch({type: 'WEBSOCKET_SUCCESS', timestamp: Date.now() + 1});
    ada.dispatch(receivedNewPosts(missed.slice(-100), false));
    const {getPostsSince} = ada.client;
    ada.client.getPostsSince = async (...query) => {
        const list = await getPostsSince(...query);
        // Names at most 200 posts in `order`, fewer than the 300 that were missed.
        return {...list, order: list.order.slice(0, 200)};
    };
    await ada.dispatch(loadPostsIfNecessaryWithRetry(ada.channelId));

    const getIds = () => getPostIdsInChannel(ada.getState(), ada.channelId) ?? [];
    const written = chat.chat.db.channelPosts.get(ada.channelId)?.map(({id}) => id) ?? [];
    // Goes on as a user who scrolls up would, from the oldest listed post. If the flag were
    // cleared too early, the loop would end with posts missing from the list.
    while (ada.getState().views.channel.loadMorePostsVisible) {
        await ada.dispatch(loadOlderPosts(ada.channelId, getIds().at(-1) ?? ''));
    }
    // The server keeps the ids from oldest to newest and the store the other way round, hence
    // `reverse`. The failed post exists only in the store and stays in front.
    expect(getIds()).toEqual([ada.find('Not sent').id, ...written.reverse()]);
});

it('loads older posts even if the oldest stored one was deleted', async () => {
    const {channel, user} = byName(chat.chat);
    for (let count = 0; count < 61; count++) {
        createOnServer(chat.chat, user('ben'), {channel_id: channel('planning').id, message: `${count}`});
    }
    const ada = await enterChannel(await chat.signIn('ada'), 'planning');
    // Takes the last id, which is that of the oldest post. `length` has to come first in the
    // pattern, as the computed key uses it.
    const {length, [length - 1]: oldest = ''} = getPostIdsInChannel(ada.getState(), ada.channelId) ?? [];
    const deleted = chat.chat.db.posts.get(oldest) as PostRecord;
    deleteOnServer(chat.chat, deleted);
    // The post is now marked as deleted in the store too, so the next page has to start from the
    // next newer post that is still on the server.
    ada.dispatch(postDeleted(deleted));
    await ada.dispatch(loadOlderPosts(ada.channelId, oldest));
    // The deleted post keeps its place, and the older ones are added behind it.
    expect(getPostIdsInChannel(ada.getState(), ada.channelId)?.indexOf(oldest)).toBe(length - 1);
    expect(getPostIdsInChannel(ada.getState(), ada.channelId)?.length).toBeGreaterThan(length);
});

it('stores the posts of unread channels, and returns the error of those that failed', async () => {
    const {channel, user} = byName(chat.chat);
    const unread = ['planning', 'town-square'].map(name => channel(name).id);
    for (const channel_id of unread) {
        createOnServer(chat.chat, user('ben'), {channel_id, message: 'News'});
    }
    const ada = await enterChannel(await chat.signIn('ada'), 'budget');
    const {channels, myMembers} = ada.getState().entities.channels;
    chat.controls.fail(`GET /channels/${unread[0]}/posts`, 500);
    const result = await ada.dispatch(loadUnreadChannelPosts(Object.values(channels), Object.values(myMembers)));
    expect(result.error).toBeTruthy();
    // An empty list would count as true here, so `false` means that nothing at all was stored for
    // the channel whose request failed.
    expect(unread.map(id => Boolean(getPostIdsInChannel(ada.getState(), id)))).toEqual([false, true]);
});

it('marks a post as deleted if the server has no thread for it', async () => {
    const ada = await enterChannel(await chat.signIn('ada'), 'off-topic');
    await ada.dispatch(createPost({channel_id: ada.channelId, message: 'Never mind'}));
    const {id} = ada.find('Never mind');
    const stored = chat.chat.db.posts.get(id);
    if (stored) {
        deleteOnServer(chat.chat, stored);
    }
    await ada.dispatch(getPostThread(id));
    // The post is kept and only marked. This is why `loadLinkedPost` looks at the error as well as
    // at the stored post.
    expect(getPost(ada.getState(), id)?.state).toBe('DELETED');
});

it.each([
    ['the clock of the device is fast', true],
    ['the clock of the server is behind, and the server doesn’t send its time', false],
])('loads missed posts after a reconnect, though %s', async (how, sendsTime) => {
    const app = await chat.signIn('ada');
    if (!sendsTime) {
        // The offset stays 0 whatever is assigned, so the client can't correct its clock, which
        // runs an hour ahead of the server's.
        Object.defineProperty(app.client, 'clockOffsetMs', {get: () => 0, set: () => {}});
    }
    app.client.environment.now = () => Date.now() + HOUR;
    const load = async () => {
        const ada = await enterChannel(app, 'budget');
        const {channels, myMembers} = ada.getState().entities.channels;
        await ada.dispatch(loadUnreadChannelPosts(Object.values(channels), Object.values(myMembers)));
    };
    // Stores the posts of the channel first, so that the later load asks for changes and not for
    // the newest page. `load` then moves on to another channel, which leaves this one to be loaded
    // as unread.
    await enterChannel(app, 'planning');
    await load();
    const ben = await enterChannel(await chat.signIn('ben'), 'planning');
    await ben.dispatch(createPost({channel_id: ben.channelId, message: `Missed while ${how}`}));
    // The connection time is also taken from the fast clock, which makes it later than the last
    // load. With an uncorrected load time, the time of the newest received post is the smaller
    // value and is used.
    app.dispatch({type: 'WEBSOCKET_SUCCESS', timestamp: Date.now() + HOUR});
    await load();
    const [latest = ''] = getPostIdsInChannel(app.getState(), ben.channelId) ?? [];
    expect(app.getState().entities.posts.posts.get(latest)?.message).toBe(`Missed while ${how}`);
});

it('ignores an answer that is older than that of another load', async () => {
    const ada = await chat.signIn('ada');
    const {channel, user} = byName(chat.chat);
    const {id: channel_id} = channel('off-topic');
    const slip = createOnServer(chat.chat, user('ben'), {channel_id, message: 'A slip'});
    const load = () => ada.dispatch(loadPostsIfNecessaryWithRetry(channel_id));
    // The second load starts and ends while the first one is waiting. The first answer still
    // contains the deleted post, but arrives last.
    meanwhile(ada, async () => {
        deleteOnServer(chat.chat, slip);
        await load();
    });
    await load();
    // Shows that the second load did store the channel. Otherwise the missing post would prove
    // nothing.
    expect(getPostIdsInChannel(ada.getState(), channel_id)).toBeTruthy();
    expect(getPost(ada.getState(), slip.id)).toBeUndefined();
});

it('lists new posts that the first page of a channel lacks, though the clock of the device is fast', async () => {
    const {channel, user} = byName(chat.chat);
    const {id: channel_id} = channel('off-topic');
    const write = (message: string) => createOnServer(chat.chat, user('ben'), {channel_id, message});
    const written = write('Just written');
    const {now} = Date;
    vi.spyOn(Date, 'now').mockImplementation(() => now() + HOUR);
    const ada = await chat.signIn('ada');
    const receive = (...posts: PostRecord[]) => ada.dispatch(receivedNewPosts(posts, false));
    // Both posts arrive before the channel is loaded. The ephemeral one is known only to the
    // client, so no page can contain it.
    receive(written, {...written, id: 'whispered', type: 'system_ephemeral', message: 'Only visible to you'});
    // As if the server read the page from a copy of its database that doesn't have the post yet.
    deleteOnServer(chat.chat, written);
    meanwhile(ada, () => receive(write('News')), '/posts');
    await ada.dispatch(loadPostsIfNecessaryWithRetry(channel_id));
    const messages = getPostIdsInChannel(ada.getState(), channel_id)?.map(id => getPost(ada.getState(), id)?.message);
    // The first two posts have the same creation time, so the names are sorted after the cut: the
    // three must be the newest, in whatever order.
    expect(messages?.slice(0, 3).sort()).toEqual(['Just written', 'News', 'Only visible to you']);
});

it('removes posts that a page lacks, and restores them when a page has them', async () => {
    const ada = await enterChannel(await chat.signIn('ada'), 'off-topic');
    const {user} = byName(chat.chat);
    const write = (message: string, root_id = '') =>
        createOnServer(chat.chat, user('ben'), {channel_id: ada.channelId, message, root_id});
    const old = write('Long ago');
    for (let count = 1; count <= 60; count++) {
        write(`Message ${count}`);
    }
    // The inner call runs first, so the question is older than its answer.
    write('An answer', write('A question').id);
    await ada.dispatch(loadPostsIfNecessaryWithRetry(ada.channelId));
    deleteOnServer(chat.chat, old);
    // The deleted post is older than 62 others, so it is found as a change since the last load,
    // not as a new post.
    await ada.dispatch(loadPostsIfNecessaryWithRetry(ada.channelId));
    expect(ada.find('Long ago').state).toBe('DELETED');

    /** With collapsed threads, replies are not listed in the channel. */
    const collapse = async (CollapsedThreads: string) => {
        chat.controls.changeConfig({CollapsedThreads});
        ada.dispatch({type: 'CLIENT_CONFIG_RECEIVED', data: chat.chat.db.config});
        await ada.dispatch(refreshChannelWithRetry(ada.channelId));
        return ada.getMessages().slice(0, 2);
    };
    // The reply drops out of the list but not out of the store. Its missing `state` at the end
    // shows that it was not taken for deleted.
    expect(await collapse('always_on')).toEqual(['A question', 'Message 60']);
    expect(await collapse('disabled')).toEqual(['An answer', 'A question']);
    expect(ada.find('An answer').state).toBeUndefined();
});
