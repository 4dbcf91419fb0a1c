import {expect, it} from 'vitest';
import type {UserRecord} from '@/model/users/types';
import type {GlobalState} from '@/store/state';
import {searchProfilesInCurrentChannel} from '@/unused/selectors/search_profiles';
import {immutableMap} from '@/utils/immutable_map';
import {getProfiles, getUsernamesByUserId, makeGetProfilesInChannel} from './profiles';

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
    expect(ids(makeGetProfilesInChannel()(state(), 'c'))).toBe('abe me zoe');
    expect(ids(makeGetProfilesInChannel()(state(), 'c', true))).toBe('abe me');
    expect(makeGetProfilesInChannel()(state(), 'empty')).toEqual([]);
});

it('returns the same list when other users change', () => {
    const getInChannel = makeGetProfilesInChannel();
    const list = getInChannel(state(), 'c');
    expect(getInChannel(state(profiles.set('new', user('new'))), 'c')).toBe(list);
});

it.each([
    [undefined, 'abe me zoe'],
    [{role: 'admin'}, 'me'],
    [{inactive: true}, 'zoe'],
    [{role: 'admin', inactive: true}, ''],
])('filters users by %o', (filter, expected) => {
    expect(ids(getProfiles(state(), filter))).toBe(expected);
});

it('leaves the current user out of a search, but not out of the list itself', () => {
    const now = state();
    expect(ids(searchProfilesInCurrentChannel(now, '', true))).toBe('abe zoe');
    expect(ids(searchProfilesInCurrentChannel(now, ''))).toBe('abe me zoe');
    expect(ids(searchProfilesInCurrentChannel(now, 'Z'))).toBe('zoe');
});

it('returns the names of users given by username only when there are ids, too', () => {
    expect(getUsernamesByUserId(state(), ['abe', 'unknown'], ['zoe', 'nobody'])).toEqual({abe: 'abe', zoe: 'zoe'});
    expect(getUsernamesByUserId(state(), [], ['zoe'])).toEqual({});
});
