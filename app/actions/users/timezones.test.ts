/*
 * Checks when a new device time zone is saved to the user's profile. Each case puts its own
 * settings into the store, reports Oslo as the device's zone and compares the calls of `patchMe`.
 */
import {expect, test, vi} from 'vitest';
import type {UserTimezone} from '@/model/users/types';
import {getCurrentUser} from '@/store/selectors/current';
import {startChat} from '../../../test/support/chat';
import {autoUpdateTimezone} from './timezones';

const chat = await startChat();

const zones = (useAutomaticTimezone: string, automaticTimezone: string): UserTimezone => ({
    useAutomaticTimezone,
    automaticTimezone,
    manualTimezone: 'Asia/Tokyo',
});

// The last column is the expected patch, or undefined if nothing may be sent. The manual zone is
// kept in the patch.
test.each([
    ['has an automatic time zone', zones('true', 'Europe/Rome'), {timezone: zones('true', 'Europe/Oslo')}],
    ['has that time zone already', zones('true', 'Europe/Oslo'), undefined],
    ['has a manual time zone', zones('false', 'Europe/Rome'), undefined],
])('updates the time zone after a move to Oslo if the user %s', async (_what, timezone, patch) => {
    const ben = await chat.signIn('ben');
    // The first login sets it, too.
    await ben.until(state => getCurrentUser(state)?.timezone?.automaticTimezone);
    const own = {...getCurrentUser(ben.getState()), timezone};
    ben.dispatch({type: 'RECEIVED_ME', data: own as never});
    const save = vi.spyOn(ben.client, 'patchMe');
    await ben.dispatch(autoUpdateTimezone('Europe/Oslo'));
    // `autoUpdateTimezone` doesn't wait for the request it starts, hence the polling.
    await expect.poll(() => save.mock.calls).toEqual(patch ? [[patch]] : []);
});
