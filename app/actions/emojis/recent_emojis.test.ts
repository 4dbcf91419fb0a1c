/*
 * Follows the recently used emoji of one user through sent posts, a failed post and a reaction,
 * against a running chat server. The steps share one channel and build on each other, so each
 * expected list starts from the one before.
 */
import {expect, it} from 'vitest';
import {sendEphemeralPost} from '@/actions/posts/ephemeral_posts';
import {refreshChannelWithRetry} from '@/actions/posts/loading/load_channel_posts';
import {addReactionToLatestPost} from '@/actions/posts/react_to_post';
import {createPost} from '@/actions/posts/send_post';
import {getChannel} from '../../../server/chat/rules/channels/channel_access';
import {joinChannel} from '../../../server/chat/rules/channels/channel_members';
import {getUserByUsername} from '../../../server/chat/rules/users/users';
import {startChat} from '../../../test/support/chat';
import {enterChannel} from '../../../test/support/enter_channel';

const chat = await startChat();

it('remembers the emoji of sent posts and of reactions, most recent first', async () => {
    const {dispatch, getState, channelId, find} = await enterChannel(await chat.signIn('ada'), 'planning');
    const send = (message: string) => dispatch(createPost({channel_id: channelId, message}));
    const expectRecent = (...names: string[]) => expect.poll(() => getState().views.recentEmojis).toEqual(names);

    // `:thumbsup:` is stored as `+1`, while `:sprig:` is left out. The heart stands before the
    // wave in the text but after it in the list.
    await send('Done :thumbsup: :sprig: ❤️ 👋🏿');
    await expectRecent('+1', 'wave_dark_skin_tone', 'heart');

    chat.controls.fail('POST /posts', 503);
    await send('Lost :eyes:');
    await send('A party :tada:');
    // `eyes` is absent, because a post that the server refused doesn't count as use.
    await expectRecent('tada', '+1', 'wave_dark_skin_tone', 'heart');

    const {id} = find('A party :tada:');
    // Cleo's joining and the ephemeral post both come after the party post, yet the reaction has
    // to land on the party post.
    joinChannel(chat.chat, getUserByUsername(chat.chat, 'cleo'), getChannel(chat.chat, channelId));
    await dispatch(refreshChannelWithRetry(channelId));
    await dispatch(sendEphemeralPost('Only you can see this.'));
    await dispatch(addReactionToLatestPost('heart'));
    // `heart` moves from last place to first and isn't listed twice.
    await expectRecent('heart', 'tada', '+1', 'wave_dark_skin_tone');
    await expect.poll(() => Object.keys(getState().entities.posts.reactions.get(id) ?? {})).toHaveLength(1);
});
