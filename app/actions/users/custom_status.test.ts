/*
 * Checks that a custom status is cleared in the store at once and comes back when the server
 * refuses the request.
 */
import {expect, it} from 'vitest';
import {getCurrentUser} from '@/store/selectors/current';
import {byName} from '../../../server/chat/by_name';
import {setCustomStatus as setOnServer} from '../../../server/chat/rules/users/custom_status';
import {startChat} from '../../../test/support/chat';
import {unsetCustomStatus} from './custom_status';

const chat = await startChat();
// Signing in would save the time zone otherwise, and the answer also has the status.
chat.controls.changeConfig({ExperimentalTimezone: 'false'});

it('shows the saved status again after a change has failed', async () => {
    setOnServer(chat.chat, byName(chat.chat).user('ada'), {emoji: 'tea', text: 'Break', duration: ''});
    const ada = await chat.signIn('ada');
    const getStatus = () => getCurrentUser(ada.getState())?.props?.customStatus;
    const saved = getStatus();
    chat.controls.fail('DELETE /users/:id/status/custom');
    const removing = ada.dispatch(unsetCustomStatus());
    // Read before the request is awaited: the change must be visible as soon as the action is
    // dispatched.
    expect(getStatus()).toBe('');
    await removing;
    expect(getStatus()).toBe(saved);
});
