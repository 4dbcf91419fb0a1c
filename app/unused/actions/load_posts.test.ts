/*
 * Tests how loaded pages of posts join up in the store, and how unread posts and threads are
 * loaded. Posts are created directly on the chat server, then fetched by a signed-in user.
 */
import {expect, it} from 'vitest';
import {getPostsAround} from '@/actions/posts/loading/load_posts';
import {getPost, getPostIdsInChannel} from '@/store/selectors/posts/posts';
import {byName} from '../../../server/chat/by_name';
import {createPost} from '../../../server/chat/rules/posts/posts';
import {startChat} from '../../../test/support/chat';
import {getPosts, getPostsAfter, getPostsBefore, getPostsUnread, getThreadsForPosts} from './load_posts';

const {chat, signIn} = await startChat();
const {channel, user} = byName(chat);

it('adds each page of a channel to the stored posts', async () => {
    const {id: channelId} = channel('books');
    const posts = Array.from({length: 9}, (_, index) =>
        createPost(chat, user('ben'), {channel_id: channelId, message: `${index + 1}`}),
    );
    // Messages are numbered from 1 and the array from 0, so message 8 is `posts[7]`.
    const idOf = (message: number) => posts[message - 1]?.id ?? '';
    const ben = await signIn('ben');
    const list = () =>
        getPostIdsInChannel(ben.getState(), channelId)?.map(id => posts.findIndex(post => post.id === id) + 1);
    // The list shows only the unbroken run from the newest post. Page 1 brings 7 and 6, which stay
    // hidden until 7 is loaded again as the post before 8. Loading around 3 brings 4, 3 and 2,
    // with a gap at 5. Loading two posts after 4 brings 5 and 6 and closes it. The order of these
    // steps therefore matters.
    for (const [load, expected] of [
        [getPosts(channelId, {perPage: 2}), [9, 8]],
        [getPosts(channelId, {perPage: 2, page: 1}), [9, 8]],
        [getPostsBefore(channelId, idOf(8), {perPage: 1}), [9, 8, 7, 6]],
        [getPostsAround(channelId, idOf(3), {perPage: 1}), [9, 8, 7, 6]],
        [getPostsAfter(channelId, idOf(4), {perPage: 2}), [9, 8, 7, 6, 5, 4, 3, 2]],
    ] as const) {
        expect((await ben.dispatch(load)).error).toBeUndefined();
        expect(list()).toEqual(expected);
    }
});

it('loads unread posts, and threads whose root is missing', async () => {
    const ada = await signIn('ada');
    const {id: channel_id} = channel('off-topic');
    const root = createPost(chat, user('ben'), {channel_id, message: 'Who comes?'});
    const reply = createPost(chat, user('ben'), {channel_id, message: 'I do', root_id: root.id});
    await ada.dispatch(getThreadsForPosts([root, reply]));
    expect(getPost(ada.getState(), root.id)?.message).toBe('Who comes?');
    // The newest post comes first, so the reply precedes its root.
    expect((await ada.dispatch(getPostsUnread(channel_id))).data?.order[0]).toBe(reply.id);
    expect(getPostIdsInChannel(ada.getState(), channel_id)?.[0]).toBe(reply.id);
});
