/*
 * Checks the member lists of a channel and the lookup of usernames by user id. The cases share one
 * immutable map of users, but each call of the state factory wraps it in new objects, including a
 * new member set.
 */
import {expect, it} from 'vitest';
import type {UserRecord} from '@/model/users/types';
import type {GlobalState} from '@/store/state';
import {immutableMap} from '@/utils/immutable_map';
import {getUsernamesByUserId, makeGetProfilesInChannel} from './profiles';

/**
 * The id doubles as the username, so a list of ids shows the sort order.
 */
const user = (id: string, fields = {}) =>
    ({id, username: id, roles: 'system_user', delete_at: 0, ...fields}) as UserRecord;

const profiles = immutableMap({
    me: user('me', {roles: 'system_user system_admin'}),
    zoe: user('zoe', {delete_at: 5}),
    abe: user('abe'),
});

const state = (users = profiles) =>
    ({
        entities: {
            channels: {currentChannelId: 'c'},
            users: {
                currentUserId: 'me',
                profiles: users,
                profilesInChannel: {c: new Set(['zoe', 'unknown', 'me', 'abe'])},
            },
        },
    }) as unknown as GlobalState;

const ids = (users: UserRecord[]) => users.map(({id}) => id).join(' ');

it("lists a channel's known users by username", () => {
    // "unknown" is in the member set but has no profile, so it is left out.
    expect(ids(makeGetProfilesInChannel()(state(), 'c'))).toBe('abe me zoe');
    expect(ids(makeGetProfilesInChannel()(state(), 'c', true))).toBe('abe me');
    expect(makeGetProfilesInChannel()(state(), 'empty')).toEqual([]);
});

it('returns the same list when other users change', () => {
    const getInChannel = makeGetProfilesInChannel();
    const list = getInChannel(state(), 'c');
    // Both the user map and the member set are new here, so the list is kept because its content
    // is equal.
    expect(getInChannel(state(profiles.set('new', user('new'))), 'c')).toBe(list);
});

it('returns the names of users given by username only when there are ids, too', () => {
    expect(getUsernamesByUserId(state(), ['abe', 'unknown'], ['zoe', 'nobody'])).toEqual({abe: 'abe', zoe: 'zoe'});
    // Without ids "zoe" is ignored, although the first call finds that user.
    expect(getUsernamesByUserId(state(), [], ['zoe'])).toEqual({});
});
