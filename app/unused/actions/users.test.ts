/*
 * Makes the server reject a change of the profile and checks which callback of `updateUser` runs
 * and what it receives.
 */
import {expect, test, vi} from 'vitest';
import {getCurrentUser} from '@/store/selectors/current';
import {startChat} from '../../../test/support/chat';
import {updateUser} from './users';

const chat = await startChat();

test("passes the server's error id to the callback", async () => {
    const ben = await chat.signIn('ben');
    // Waits for the time zone to be stored, so that an update still under way after signing in
    // can't meet the failure set up next.
    await ben.until(state => getCurrentUser(state)?.timezone?.automaticTimezone);
    chat.controls.fail('PUT /users/me/patch', 400, 1, 'name.taken');
    const [onSuccess, onError] = [vi.fn(), vi.fn()];
    await ben.dispatch(updateUser({username: 'ada'}, onSuccess, onError));
    expect(onSuccess).not.toHaveBeenCalled();
    expect(onError).toHaveBeenCalledWith(expect.objectContaining({id: 'name.taken', message: 'Failed.'}));
});
