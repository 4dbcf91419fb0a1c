import {expect, test} from 'vitest';
import {createPost} from '@/actions/posts/send_post';
import {startChat} from '../../../test/support/chat';
import {enterChannel} from '../../../test/support/enter_channel';
import {confirmLogout} from './confirm_logout';

const chat = await startChat();

test('asks before it signs out a user with unsent messages', async () => {
    const ada = await enterChannel(await chat.signIn('ada'), 'planning');
    const answers = [false, true];
    ada.services.ask = async () => answers.shift() ?? true;
    let signedOut = 0;
    ada.events.on('NAVIGATION_RESET', () => signedOut++);

    const sending = ada.dispatch(createPost({channel_id: ada.channelId, message: 'On its way'}));
    await ada.dispatch(confirmLogout());
    expect(signedOut).toBe(0);
    await sending;
    await ada.dispatch(confirmLogout());
    expect(signedOut).toBe(1);
    expect(answers).toEqual([true]);
});
