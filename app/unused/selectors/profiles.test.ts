/*
 * Checks the user filters and the channel search against one shared state, which holds a signed-in
 * admin, a deactivated user and a plain user.
 */
import {expect, it} from 'vitest';
import type {UserRecord} from '@/model/users/types';
import {channel, signedIn, user} from '../../../test/support/channels';
import {getProfiles, searchProfilesInCurrentChannel} from './profiles';

const admin = {...user('me'), roles: 'system_user system_admin'};
const state = signedIn(
    [channel('c')],
    [],
    {type: 'RECEIVED_ME', data: admin},
    {type: 'SELECT_CHANNEL', data: 'c'},
    {type: 'RECEIVED_PROFILES_LIST_IN_CHANNEL', id: 'c', data: [user('zoe', 5), admin, user('abe')]},
    {type: 'RECEIVED_PROFILES_LIST', data: [user('zoe', 5), user('abe')]},
);

/**
 * Keeps the order of the list, so each expectation checks the sorting as well as the members.
 */
const ids = (users: UserRecord[]) => users.map(({id}) => id).join(' ');

// The last case needs both conditions at once: "me" is an admin but active, and "zoe" is
// deactivated but no admin, so nobody is left.
it.each([
    [undefined, 'abe me zoe'],
    [{role: 'admin'}, 'me'],
    [{inactive: true}, 'zoe'],
    [{role: 'admin', inactive: true}, ''],
])('filters users by %o', (filter, expected) => {
    expect(ids(getProfiles(state, filter))).toBe(expected);
});

it('leaves the current user out of a search, but not out of the list itself', () => {
    expect(ids(searchProfilesInCurrentChannel(state, '', true))).toBe('abe zoe');
    expect(ids(searchProfilesInCurrentChannel(state, ''))).toBe('abe me zoe');
    expect(ids(searchProfilesInCurrentChannel(state, 'Z'))).toBe('zoe');
});
