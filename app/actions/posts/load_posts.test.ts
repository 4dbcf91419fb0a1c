/*
 * Runs the loading of posts against a chat server in the test process, and compares what the store
 * holds afterwards with what the server has. Several tests change the server's posts directly, so
 * that the store has to learn of the change from its next request. The tests share one server, so
 * what one of them writes is still there for those after it.
 */
import {expect, it} from 'vitest';
import {getPost, getPostIdsInChannel} from '@/store/selectors/posts/posts';
import {getUserByUsername} from '@/store/selectors/users/users';
import {byName} from '../../../server/chat/by_name';
import {createPost as createOnServer, deletePost as deleteOnServer} from '../../../server/chat/rules/posts/posts';
import {startChat} from '../../../test/support/chat';
import {enterChannel} from '../../../test/support/enter_channel';
import {meanwhile} from '../../../test/support/meanwhile';
import {createPost} from './create_post';
import {loadPostsIfNecessaryWithRetry, refreshChannelWithRetry} from './load_channel_posts';
import {getPostsAround, getPostThread} from './load_posts';
import {loadUnreadChannelPosts} from './load_unread_channels';

const chat = await startChat();
const HOUR = 3_600_000;

it('brings posts together with who wrote them', async () => {
    const ada = await enterChannel(await chat.signIn('ada'), 'budget');
    const planning = Object.values(ada.getState().entities.channels.channels).find(({name}) => name === 'planning');
    // Gets one entry for each store update. The single entry expected below shows that the seven
    // posts, their author and his status came in one update, so no state in between had posts of
    // an unknown user.
    const states: unknown[] = [];
    ada.subscribe(() => {
        const ids = getPostIdsInChannel(ada.getState(), planning?.id ?? '');
        const ben = getUserByUsername(ada.getState(), 'ben');
        states.push([ids?.length, ben && ada.getState().entities.users.statuses.get(ben.id)]);
    });
    await ada.dispatch(refreshChannelWithRetry(planning?.id ?? ''));
    expect(states).toEqual([[7, 'offline']]);
});

it('finds a post with its neighbours in the middle of a channel', async () => {
    const ada = await enterChannel(await chat.signIn('ada'), 'planning');
    const {id} = ada.find('Monday is fine.');
    // The 1 asks for one post on either side, which makes three with the post itself.
    const {data} = await ada.dispatch(getPostsAround(ada.channelId, id, 1));
    expect(data?.order.map(postId => data.posts[postId]?.message)).toEqual([
        'I booked the large room.',
        'Monday is fine.',
        'Shall we meet on Monday?',
    ]);
});

it('learns from a thread that is gone that its root was deleted', async () => {
    const ada = await enterChannel(await chat.signIn('ada'), 'off-topic');
    await ada.dispatch(createPost({channel_id: ada.channelId, message: 'Never mind'}));
    const {id} = ada.find('Never mind');
    const stored = chat.chat.db.posts.get(id);
    if (stored) {
        // Deleted behind the store's back, so Ada still has the post as it was. The thread request
        // then fails as missing, and getPostThread takes that as the sign to mark the root as
        // deleted.
        deleteOnServer(chat.chat, stored);
    }
    await ada.dispatch(getPostThread(id));
    expect(getPost(ada.getState(), id)?.state).toBe('DELETED');
});

it('misses nothing after a reconnect, though the clock of the device is fast', async () => {
    const app = await chat.signIn('ada');
    // Puts the device an hour ahead of the server. If the time of a fetch were stored by this
    // clock, the next load would ask for changes since a moment still to come, and Ben's message
    // would be left out.
    app.client.surroundings.now = () => Date.now() + HOUR;
    const load = async () => {
        // Entering budget keeps planning from being the current channel, which
        // loadUnreadChannelPosts skips.
        const ada = await enterChannel(app, 'budget');
        const {channels, myMembers} = ada.getState().entities.channels;
        await ada.dispatch(loadUnreadChannelPosts(Object.values(channels), Object.values(myMembers)));
    };
    await load();
    const ben = await enterChannel(await chat.signIn('ben'), 'planning');
    await ben.dispatch(createPost({channel_id: ben.channelId, message: 'While you were away'}));
    // The reconnect is stamped by the same fast clock. It has to be later than the first load,
    // because only a fetch from before the connection can serve as the start for changes.
    app.dispatch({type: 'WEBSOCKET_SUCCESS', timestamp: Date.now() + HOUR});
    await load();
    const [latest = ''] = getPostIdsInChannel(app.getState(), ben.channelId) ?? [];
    expect(app.getState().entities.posts.posts.get(latest)?.message).toBe('While you were away');
});

it('does not bring back what was deleted while two answers overtook one another', async () => {
    const ada = await chat.signIn('ada');
    const {channel, user} = byName(chat.chat);
    const {id: channel_id} = channel('off-topic');
    const slip = createOnServer(chat.chat, user('ben'), {channel_id, message: 'A slip'});
    const load = () => ada.dispatch(loadPostsIfNecessaryWithRetry(channel_id));
    // The inner load finishes within the outer one and no longer finds the slip. The outer answer
    // may still contain it, so loadForScreen, seeing that the channel was loaded in between, drops
    // that answer and asks again.
    meanwhile(ada, async () => {
        deleteOnServer(chat.chat, slip);
        await load();
    });
    await load();
    // Without this, the next check would also pass if nothing had been loaded at all.
    expect(getPostIdsInChannel(ada.getState(), channel_id)).toBeTruthy();
    expect(getPost(ada.getState(), slip.id)).toBeUndefined();
});

it('takes for deleted only what the server says was, and shows again what it has again', async () => {
    const ada = await enterChannel(await chat.signIn('ada'), 'off-topic');
    const {user} = byName(chat.chat);
    const write = (message: string, root_id = '') =>
        createOnServer(chat.chat, user('ben'), {channel_id: ada.channelId, message, root_id});
    const old = write('Long ago');
    // With the question and its answer, 62 posts are newer than the first one. Its deletion is
    // learned from the changes since the last load, which missedIn asks for once the store has
    // posts of the channel.
    for (let count = 1; count <= 60; count++) {
        write(`Message ${count}`);
    }
    write('An answer', write('A question').id);
    await ada.dispatch(loadPostsIfNecessaryWithRetry(ada.channelId));
    deleteOnServer(chat.chat, old);
    await ada.dispatch(loadPostsIfNecessaryWithRetry(ada.channelId));
    expect(ada.find('Long ago').state).toBe('DELETED');

    /** Replies have no place in the channel while threads are collapsed. */
    const collapse = async (CollapsedThreads: string) => {
        // The server and the store both need the new setting, because the request for a page
        // depends on what the store says about collapsed threads.
        chat.controls.changeConfig({CollapsedThreads});
        ada.dispatch({type: 'CLIENT_CONFIG_RECEIVED', data: chat.chat.db.config});
        await ada.dispatch(refreshChannelWithRetry(ada.channelId));
        return ada.getMessages().slice(0, 2);
    };
    // The reply is missing from the first page and back at the top of the second. Its state shows
    // that absence from a page was not taken for a deletion.
    expect(await collapse('always_on')).toEqual(['A question', 'Message 60']);
    expect(await collapse('disabled')).toEqual(['An answer', 'A question']);
    expect(ada.find('An answer').state).toBeUndefined();
});
