/*
 * Checks when signing out asks first, with the dialog replaced by a stub: while a message is being
 * sent, and for an edit depending on which version of the post it was made for.
 */
import {expect, test, vi} from 'vitest';
import {createPost} from '@/actions/posts/send_post';
import {startChat} from '../../../test/support/chat';
import {enterChannel} from '../../../test/support/enter_channel';
import {confirmLogout} from './confirm_logout';

const chat = await startChat();

test('asks before it signs out a user with unsent messages', async () => {
    const ada = await enterChannel(await chat.signIn('ada'), 'planning');
    const answers = [false, true];
    // Each question takes one answer off the list, so the rest shows how many were asked.
    ada.services.ask = async () => answers.shift() ?? true;
    let signedOut = 0;
    ada.events.on('NAVIGATION_RESET', () => signedOut++);

    // Not awaited, so the message is still unsent when the first sign-out asks and is declined.
    const sending = ada.dispatch(createPost({channel_id: ada.channelId, message: 'On its way'}));
    await ada.dispatch(confirmLogout());
    expect(signedOut).toBe(0);
    await sending;
    await ada.dispatch(confirmLogout());
    expect(signedOut).toBe(1);
    // The second sign-out found nothing unsent and used up no answer.
    expect(answers).toEqual([true]);
});

test.each([
    ['asks before it deletes an unsaved edit', 0, true],
    ['asks nothing about the edit of an older version', 1, false],
])('%s', async (_, age, isAsked) => {
    const ada = await enterChannel(await chat.signIn('ada'), 'planning');
    ada.services.ask = vi.fn(async () => false);
    const {id, edit_at} = ada.find('Shall we meet on Monday?');
    // The form id contains the `edit_at` of the edited version; an age of 1 no longer matches the
    // post.
    ada.dispatch({type: 'FORM_TEXTS_CHANGED', formId: `edit_post ${id} ${edit_at - age}`, texts: {message: 'No'}});
    await ada.dispatch(confirmLogout());
    expect(ada.services.ask).toHaveBeenCalledTimes(isAsked ? 1 : 0);
});
