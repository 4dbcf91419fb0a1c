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

it('replaces the users outside a channel by the ones listed', () => {
    const outside = 'RECEIVED_PROFILES_LIST_NOT_IN_CHANNEL';
    const state = stateAfter(
        {type: outside, id: 'c', data: [user('u')]},
        {type: `${outside}_AND_REPLACE`, id: 'c', data: [user('v')]},
        {type: outside, id: 'c'},
    );
    expect(state.profilesNotInChannel.c).toEqual(new Set(['v']));
});

it('forgets all about a user who is no longer visible', () => {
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

it('stays the same object when the server sends again what is known', () => {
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

it('keeps what is newest of a user, though an older answer comes later', () => {
    const [old, renamed] = [user('u', {update_at: 1}), user('u', {update_at: 2, username: 'new'})];
    const state = stateAfter(
        {type: 'RECEIVED_PROFILES', data: {u: renamed}},
        {type: 'RECEIVED_PROFILES_LIST', data: [old]},
    );
    expect(state.profiles.get('u')).toEqual(renamed);
});

it('keeps the accepted terms of service when a record of the user comes without them, or with older ones', () => {
    const accepted = {terms_of_service_id: 'new', terms_of_service_create_at: 2};
    const state = stateAfter(
        {type: 'RECEIVED_ME', data: user('me', {terms_of_service_id: 'old'})},
        {type: 'RECEIVED_TERMS_OF_SERVICE_STATUS', data: {user_id: 'me', ...accepted}},
        {type: 'RECEIVED_ME', data: user('me', {nickname: 'I', terms_of_service_id: 'old'})},
    );
    expect(state.profiles.get('me')).toEqual(user('me', {nickname: 'I', ...accepted}));
});
