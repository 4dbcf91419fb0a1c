/*
 * Runs the loading thunks against a chat from the test support and looks into the stores of
 * signed-in users. The tests cover that posts and authors arrive in one update, that neighbours
 * come in the right order, and that a fast clock hides no message.
 */
import {expect, it} from 'vitest';
import {getPostIdsInChannel} from '@/store/selectors/posts';
import {getUserByUsername} from '@/store/selectors/users';
import {startChat} from '../../../test/support/chat';
import {enterChannel} from '../../../test/support/enter_channel';
import {createPost} from './create_post';
import {getPosts, getPostsAround, loadUnreadChannelPosts} from './post_loading';

/**
 * Started once for all tests, so they share one chat.
 */
const chat = await startChat();
const HOUR = 3_600_000;

it('brings posts together with who wrote them', async () => {
    const ada = await enterChannel(await chat.signIn('ada'), 'budget');
    const planning = Object.values(ada.getState().entities.channels.channels).find(({name}) => name === 'planning');
    const states: unknown[] = [];
    // Records every store update from here on, so an update with posts but no status yet would add
    // an entry of its own.
    ada.subscribe(() => {
        const ids = getPostIdsInChannel(ada.getState(), planning?.id ?? '');
        const ben = getUserByUsername(ada.getState(), 'ben');
        states.push([ids?.length, ben && ada.getState().entities.users.statuses.get(ben.id)]);
    });
    await ada.dispatch(getPosts(planning?.id ?? ''));
    expect(states).toEqual([[7, 'offline']]);
});

it('finds a post with its neighbours in the middle of a channel', async () => {
    const ada = await enterChannel(await chat.signIn('ada'), 'planning');
    const {id} = ada.find('Monday is fine.');
    // One post on either side gives three in all, the later one first.
    const {data} = await ada.dispatch(getPostsAround(ada.channelId, id, 1));
    expect(data?.order.map(postId => data.posts[postId]?.message)).toEqual([
        'I booked the large room.',
        'Monday is fine.',
        'Shall we meet on Monday?',
    ]);
});

it('misses nothing after a reconnect, though the clock of the device is fast', async () => {
    const app = await chat.signIn('ada');
    app.client.surroundings.now = () => Date.now() + HOUR;
    const load = async () => {
        const ada = await enterChannel(app, 'budget');
        const {channels, myMembers} = ada.getState().entities.channels;
        // The user is in 'budget', so 'planning' is not skipped as the current channel.
        await ada.dispatch(loadUnreadChannelPosts(Object.values(channels), Object.values(myMembers)));
    };
    await load();
    const ben = await enterChannel(await chat.signIn('ben'), 'planning');
    // Written at the real time. Had the first load stamped the channel with the device's time, an
    // hour later, asking for changes since then would miss this post.
    await ben.dispatch(createPost({channel_id: ben.channelId, message: 'While you were away'}));
    app.dispatch({type: 'WEBSOCKET_SUCCESS', timestamp: Date.now() + HOUR});
    await load();
    const [latest = ''] = getPostIdsInChannel(app.getState(), ben.channelId) ?? [];
    expect(app.getState().entities.posts.posts.get(latest)?.message).toBe('While you were away');
});
