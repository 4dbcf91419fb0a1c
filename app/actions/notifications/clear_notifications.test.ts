/*
 * Checks that events from the chat server close the matching device notifications. Ben's posts
 * each get a fake notification, and Ada's connected app finds these through a stubbed service
 * worker registration. Closing one takes its message out of a set, which the test compares after
 * each change on the server.
 */
import {expect, it, onTestFinished, vi} from 'vitest';
import {byName} from '../../../server/chat/by_name';
import {leaveChannel} from '../../../server/chat/rules/channels/channel_members';
import {createPost, deletePost} from '../../../server/chat/rules/posts/posts';
import {startChat} from '../../../test/support/chat';
import {connect} from '../../../test/support/connect';
import {openTeam} from '../../../test/support/open_team';

const chat = await startChat();
const {user, channel} = byName(chat.chat);

it('removes the notifications of deleted messages, and of channels that the user has lost', async () => {
    const ada = await openTeam(chat, 'ada');
    await connect(ada);
    const shown = new Set<string>();
    const notify = (message: string, channelName: string, root_id = '') => {
        const {id: channel_id} = channel(channelName);
        const post = createPost(chat.chat, user('ben'), {channel_id, message, root_id});
        shown.add(message);
        return {post, data: {post_id: post.id, channel_id, root_id}, close: () => shown.delete(message)};
    };
    const deleted = notify('The code is 1234.', 'planning');
    const reply = notify('1234 is wrong.', 'planning', deleted.post.id);
    // The list keeps closed notifications as well; closing one again changes nothing.
    const notifications = [deleted, reply, notify('The gate is open.', 'planning'), notify('1 million', 'budget')];
    const registration = {getNotifications: async () => notifications};
    vi.stubGlobal('navigator', {serviceWorker: {getRegistration: async () => registration}});
    onTestFinished(() => void vi.unstubAllGlobals());

    deletePost(chat.chat, deleted.post);
    // Polls because the event reaches the app some time after the server's change. The reply goes
    // too, as its `root_id` names the deleted post.
    await expect.poll(() => [...shown]).toEqual(['The gate is open.', '1 million']);
    leaveChannel(chat.chat, user('ada'), channel('budget'), user('ben'));
    // Only the notification from the lost channel goes; the one from `planning` stays.
    await expect.poll(() => [...shown]).toEqual(['The gate is open.']);
});
