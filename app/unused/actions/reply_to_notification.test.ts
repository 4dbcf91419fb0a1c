/*
 * Sends the same reply twice, first with a failing server and then with a working one, and checks
 * that only the accepted reply shows up in the channel.
 */
import {expect, test} from 'vitest';
import {startChat} from '../../../test/support/chat';
import {enterChannel} from '../../../test/support/enter_channel';
import {createPostForNotificationReply} from './reply_to_notification';

const chat = await startChat();

test('a reply to a notification is stored once the server has it', async () => {
    const ada = await enterChannel(await chat.signIn('ada'), 'planning');
    const reply = {channel_id: ada.channelId, message: 'On my way'};
    chat.controls.fail('POST /posts');
    expect((await ada.dispatch(createPostForNotificationReply(reply))).error).toBeTruthy();
    expect(ada.getMessages()).not.toContain('On my way');

    const {data} = await ada.dispatch(createPostForNotificationReply(reply));
    // The stored post must carry the id that the action resolved to.
    expect(ada.find('On my way').id).toBe(data?.id);
});
