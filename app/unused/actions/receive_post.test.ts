/*
 * Feeds new posts to the app through three entry points and expects the same outcome from each:
 * the post is stored and the channel's count goes up by one. A second test checks that the
 * author's profile is loaded in spite of a failing request. The posts are created in the data of
 * the test server, then handed to the app directly.
 */
import {expect, it} from 'vitest';
import type {PostRecord} from '@/model/posts/types';
import {getAllChannels} from '@/store/selectors/channels/channels';
import {getUser} from '@/store/selectors/users/users';
import {byName} from '../../../server/chat/by_name';
import {createPost} from '../../../server/chat/rules/posts/posts';
import {startChat} from '../../../test/support/chat';
import {enterChannel} from '../../../test/support/enter_channel';
import type {TestApp} from '../../../test/support/test_app';
import {handleNewPost, handleNewPostBatch, receiveArrivedPost} from './receive_post';

const {chat, controls, signIn} = await startChat();
const {channel, user} = byName(chat);

/**
 * Builds a message as the server would send it, with the post as a JSON string inside `data`. It
 * has no event name: `handleNewPost` adds `posted` itself.
 */
const messageOf = (post: PostRecord) => ({
    data: {post: JSON.stringify(post)},
    broadcast: {channel_id: post.channel_id},
});

// The last case differs from the others in that the action only returns a list of steps. Nothing
// is stored until the test dispatches them one by one.
it.each<[string, (app: TestApp, post: PostRecord) => Promise<unknown>]>([
    ['a message of the server', ({dispatch}, post) => dispatch(handleNewPost(messageOf(post)))],
    ['a post', ({dispatch}, post) => dispatch(receiveArrivedPost(post))],
    [
        'the actions for a message',
        async ({dispatch}, post) =>
            (await dispatch(handleNewPostBatch(messageOf(post)))).map(step => dispatch(step as never)),
    ],
])('stores and counts a new post from %s', async (_, receive) => {
    const ada = await enterChannel(await signIn('ada'), 'planning');
    const countPosts = () => getAllChannels(ada.getState())[ada.channelId]?.total_msg_count ?? 0;
    // The channel may have posts already, so the test compares with the count from before instead
    // of a fixed number.
    const before = countPosts();
    const post = createPost(chat, user('ben'), {channel_id: channel('planning').id, message: 'Hello'});
    await receive(ada, post);
    expect([ada.getMessages()[0], countPosts()]).toEqual(['Hello', before + 1]);
});

it('loads the author of a new post even if the first request fails', async () => {
    const ada = await enterChannel(await signIn('ada'), 'planning');
    const gil = user('gil');
    // The author's profile must be absent from the store here, or the check at the end would
    // succeed without any request.
    ada.dispatch({type: 'PROFILE_NO_LONGER_VISIBLE', data: {user_id: gil.id}});
    controls.fail('POST /users/ids', 503);
    await ada.dispatch(receiveArrivedPost(createPost(chat, gil, {channel_id: ada.channelId, message: 'Hello'})));
    // The profile can arrive after the dispatch has resolved, since it takes another try, so the
    // test polls for it.
    await expect.poll(() => getUser(ada.getState(), gil.id)?.username).toBe('gil');
});
