/*
 * Creates posts on the test server, hands them to `handleNewPost` as an event would, and compares
 * the unread counts in ada's store.
 */
import {expect, it} from 'vitest';
import {createPost as createOnServer} from '../../../server/chat/rules/posts';
import {userNamed} from '../../../server/chat/rules/users';
import {startChat} from '../../../test/support/chat';
import {enterChannel} from '../../../test/support/enter_channel';
import {handleNewPost} from './arriving_posts';

const chat = await startChat();

// The last column holds unread messages, then mentions: [1, 1] for a post that ada has not seen,
// [0, 0] for one in her open channel or of her own.
it.each([
    ['another user', 'ben', 'budget', [1, 1]],
    ['another user, in the open channel', 'ben', 'planning', [0, 0]],
    ['the user, on another device', 'ada', 'budget', [0, 0]],
])('counts a post of %s', async (_, author, name, unread) => {
    const ada = await enterChannel(await chat.signIn('ada'), 'planning');
    const channel = Object.values(ada.getState().entities.channels.channels).find(each => each.name === name);
    const id = channel?.id ?? '';
    const ids = [userNamed(chat.chat, 'ada').id];
    const post = createOnServer(chat.chat, userNamed(chat.chat, author), {channel_id: id, message: 'Hello @ada'});
    // Each post mentions ada, even her own, so a mention count of 0 comes from the post being
    // seen.
    const data = {post: JSON.stringify(post), team_id: ada.teamId, mentions: JSON.stringify(ids)};
    const count = () => {
        const {channels, myMembers} = ada.getState().entities.channels;
        const member = myMembers[id];
        // Unread messages are the channel's total less those that the member has read.
        return [(channels[id]?.total_msg_count ?? 0) - (member?.msg_count ?? 0), member?.mention_count];
    };
    await ada.dispatch(handleNewPost({data}));
    expect(count()).toEqual(unread);
    expect(ada.getState().entities.posts.posts.has(post.id)).toBe(true);
});
