import {expect, it} from 'vitest';
import type {UserRecord} from '@/model/users/types';
import type {GlobalState} from '@/store/state';
import {table} from '@/utils/table';
import {
    getProfiles,
    getProfilesInCurrentChannel,
    getUsernamesByUserId,
    makeGetProfilesInChannel,
    searchProfilesInCurrentChannel,
} from './profiles';

const user = (id: string, fields = {}) =>
    ({id, username: id, roles: 'system_user', delete_at: 0, ...fields}) as UserRecord;

const profiles = table({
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
    expect(ids(getProfilesInCurrentChannel(state()))).toBe('abe me zoe');
    expect(ids(makeGetProfilesInChannel()(state(), 'c', true))).toBe('abe me');
    expect(makeGetProfilesInChannel()(state(), 'empty')).toEqual([]);
});

it('keeps a list while other users change, and for a filter that says the same', () => {
    const list = getProfilesInCurrentChannel(state());
    expect(getProfilesInCurrentChannel(state(profiles.set('new', user('new'))))).toBe(list);
    const now = state();
    expect(getProfiles(now, {role: 'admin'})).toBe(getProfiles(now, {role: 'admin'}));
    expect(ids(getProfiles(now, {role: 'admin'}))).toBe('me');
    expect(ids(getProfiles(now, {inactive: true}))).toBe('zoe');
});

it('searches without changing the list that it searches', () => {
    const now = state();
    expect(ids(searchProfilesInCurrentChannel(now, '', true))).toBe('abe zoe');
    expect(ids(getProfilesInCurrentChannel(now))).toBe('abe me zoe');
});

it('names users by id, those named by username only beside others', () => {
    expect(getUsernamesByUserId(state(), ['abe'], ['zoe', 'nobody'])).toEqual({abe: 'abe', zoe: 'zoe'});
    expect(getUsernamesByUserId(state(), [], ['zoe'])).toEqual({});
});
