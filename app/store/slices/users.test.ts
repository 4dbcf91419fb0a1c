import {expect, it} from 'vitest';
import type {UserRecord} from '@/model/users/types';
import type {UsersState} from '@/store/state';
import type {Action} from '../actions';
import {users} from './users';

const user = (id: string, fields: Partial<UserRecord> = {}) => ({id, username: id, ...fields}) as UserRecord;

const stateAfter = (...actions: Action[]) => actions.reduce<UsersState | undefined>(users, undefined) as UsersState;

const joins: Action = {type: 'RECEIVED_PROFILE_IN_TEAM', data: {id: 't', user_id: 'u'}};

it('moves a user who joins a team from outside it, and from outside of all teams', () => {
    const state = stateAfter(
        {type: 'RECEIVED_PROFILES_LIST_NOT_IN_TEAM', id: 't', data: [user('u'), user('v')]},
        {type: 'RECEIVED_PROFILES_LIST_WITHOUT_TEAM', data: [user('u')]},
        joins,
    );
    expect(state.profilesInTeam.t).toEqual(new Set(['u']));
    expect(state.profilesNotInTeam.t).toEqual(new Set(['v']));
    expect(state.profilesWithoutTeam.size).toBe(0);
});

it('replaces the list of users outside a channel', () => {
    const outside = 'RECEIVED_PROFILES_LIST_NOT_IN_CHANNEL';
    const state = stateAfter(
        {type: outside, id: 'c', data: [user('u')]},
        {type: `${outside}_AND_REPLACE`, id: 'c', data: [user('v')]},
        {type: outside, id: 'c'},
    );
    expect(state.profilesNotInChannel.c).toEqual(new Set(['v']));
});

it('removes everything about a user who is no longer visible', () => {
    const known = stateAfter(
        {type: 'RECEIVED_PROFILE', data: user('u')},
        {type: 'RECEIVED_STATUS', data: {user_id: 'u', status: 'away', manual: true}},
        joins,
        {type: 'RECEIVED_PROFILE_NOT_IN_CHANNEL', data: {id: 'c', user_id: 'u'}},
        {type: 'RECEIVED_PROFILE_IN_CHANNEL', data: {id: 'd', user_id: 'u'}},
    );
    const state = users(known, {type: 'PROFILE_NO_LONGER_VISIBLE', data: {user_id: 'u'}});
    expect([state.profiles.size, state.statuses.size, state.isManualStatus.size]).toEqual([0, 0, 0]);
    expect([state.profilesInTeam.t, state.profilesNotInChannel.c, state.profilesInChannel.d]).toEqual([
        new Set(),
        new Set(),
        new Set(),
    ]);
});

it('returns the same object for data that is stored already', () => {
    const actions = (): Action[] => [
        {type: 'RECEIVED_PROFILES', data: {u: user('u', {props: {customStatus: '{}'}})}},
        {type: 'RECEIVED_STATUSES', data: [{user_id: 'u', status: 'online', manual: false}]},
        {type: 'RECEIVED_PROFILES_IN_CHANNEL', id: 'c', data: {u: user('u')}},
        {
            type: 'RECEIVED_BATCHED_PROFILES_IN_CHANNEL',
            data: [{data: {channelId: 'c', users: [user('v')], statuses: [{user_id: 'v', status: 'dnd'}]}}],
        },
    ];
    const state = stateAfter(...actions());
    expect(state.statuses.get('v')).toBe('dnd');
    expect(actions().reduce(users, state)).toBe(state);
});

it('keeps the newest record of a user when an older response arrives later', () => {
    const [old, renamed] = [user('u', {update_at: 1}), user('u', {update_at: 2, username: 'new'})];
    const state = stateAfter(
        {type: 'RECEIVED_PROFILES', data: {u: renamed}},
        {type: 'RECEIVED_PROFILES_LIST', data: [old]},
    );
    expect(state.profiles.get('u')).toEqual(renamed);
});

it('keeps the accepted terms of service when a record arrives without them or with older ones', () => {
    const accepted = {terms_of_service_id: 'new', terms_of_service_create_at: 2};
    const state = stateAfter(
        {type: 'RECEIVED_ME', data: user('me', {terms_of_service_id: 'old'})},
        {type: 'RECEIVED_TERMS_OF_SERVICE_STATUS', data: {user_id: 'me', ...accepted}},
        {type: 'RECEIVED_ME', data: user('me', {nickname: 'I', terms_of_service_id: 'old'})},
        {type: 'LOGIN', data: {url: '', user: user('me', {nickname: 'I'})}},
    );
    expect(state.profiles.get('me')).toEqual(user('me', {nickname: 'I', ...accepted}));

    const newest = user('me', {terms_of_service_id: 'newest', terms_of_service_create_at: 3});
    expect(users(state, {type: 'RECEIVED_ME', data: newest}).profiles.get('me')).toEqual(newest);
});

const session = (id: string) => ({id, user_id: 'me', create_at: 1, expires_at: 2});

it.each<[string, Action, string[]]>([
    ['one is revoked', {type: 'RECEIVED_REVOKED_SESSION', sessionId: 'a'}, ['b']],
    [
        "another user's are revoked",
        {type: 'REVOKE_ALL_USER_SESSIONS_SUCCESS', data: {isCurrentUser: false}},
        ['a', 'b'],
    ],
    ["the user's are revoked", {type: 'REVOKE_ALL_USER_SESSIONS_SUCCESS', data: {isCurrentUser: true}}, []],
    ["everybody's are revoked", {type: 'REVOKE_SESSIONS_FOR_ALL_USERS_SUCCESS'}, []],
])('updates the sessions when %s', (_, action, ids) => {
    const state = stateAfter({type: 'RECEIVED_SESSIONS', data: [session('a'), session('b')]}, action);
    expect(state.mySessions.map(({id}) => id)).toEqual(ids);
});

it.each<[Action, object]>([
    [
        {type: 'RECEIVED_MY_USER_ACCESS_TOKEN', data: {id: 'b', is_active: false}},
        {a: true, b: false},
    ],
    [{type: 'DISABLED_USER_ACCESS_TOKEN', data: 'a'}, {a: false}],
    [{type: 'DISABLED_USER_ACCESS_TOKEN', data: 'unknown'}, {a: true}],
    [{type: 'REVOKED_USER_ACCESS_TOKEN', data: 'a'}, {}],
    [{type: 'CLEAR_MY_USER_ACCESS_TOKENS'}, {}],
])('updates the access tokens on %o', (action, isActive) => {
    const {myUserAccessTokens} = stateAfter(
        {type: 'RECEIVED_MY_USER_ACCESS_TOKENS', data: [{id: 'a', is_active: true}]},
        action,
    );
    expect(Object.fromEntries(Object.values(myUserAccessTokens).map(({id, is_active}) => [id, is_active]))).toEqual(
        isActive,
    );
});
