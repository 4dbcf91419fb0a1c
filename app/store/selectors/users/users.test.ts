/*
 * Checks selectors that derive an answer from the current user's record and the server's settings:
 * mention keys, lookup by username, terms of service, custom status and time zone. Every test
 * builds a small state with one user and overrides just the fields in question. Times are set
 * relative to the real clock, with margins wide enough for the run itself.
 */
import {expect, it} from 'vitest';
import type {ClientConfig} from '@/model/server';
import type {UserNotifyProps, UserRecord} from '@/model/users/types';
import {getCurrentUserTimezone} from '@/store/selectors/settings/timezone';
import {getCurrentUserMentionKeys} from '@/store/selectors/users/mention_keys';
import type {GlobalState} from '@/store/state';
import {immutableMap} from '@/utils/immutable_map';
import {isCustomStatusExpired, makeGetCustomStatus} from './custom_status';
import {getUserByUsername, shouldShowTermsOfService} from './users';

const state = (me: Partial<UserRecord>, config: ClientConfig = {}) =>
    ({
        device: {timezone: 'Europe/Oslo'},
        entities: {
            general: {config},
            users: {currentUserId: 'me', profiles: immutableMap({me: {id: 'me', username: 'ann', ...me}})},
        },
    }) as unknown as GlobalState;

it.each<[UserNotifyProps, string[]]>([
    [{mention_keys: 'ann,@ann'}, ['ann', '@ann']],
    [{mention_keys: 'boss, chief', channel: 'true'}, ['boss', ' chief', '@channel', '@all', '@here', '@ann']],
    [{first_name: 'true'}, ['Ann', '@ann']],
])('%o mentions the user by %j', (notify_props, keys) => {
    expect(getCurrentUserMentionKeys(state({first_name: 'Ann', notify_props})).map(({key}) => key)).toEqual(keys);
});

it('does not find inherited properties such as "constructor"', () => {
    // On a plain object, `['constructor']` would find the function inherited from
    // `Object.prototype` and return it as a user.
    expect(getUserByUsername(state({}), 'constructor')).toBeUndefined();
    expect(getUserByUsername(state({}), 'ann')?.id).toBe('me');
});

const DAY = 86_400_000;

// Without an acceptance the stored id is undefined and differs from `a`. With a matching id the
// age decides: 31 days exceed the period of 30, 29 do not. A period that does not parse gives NaN,
// and no number is greater than NaN, so that acceptance does not expire.
it.each([
    ['never accepted', {}, '30', true],
    ['accepted long ago', {terms_of_service_id: 'a', terms_of_service_create_at: Date.now() - 31 * DAY}, '30', true],
    ['accepted recently', {terms_of_service_id: 'a', terms_of_service_create_at: Date.now() - 29 * DAY}, '30', false],
    ['accepted without an expiry', {terms_of_service_id: 'a', terms_of_service_create_at: 1}, '', false],
])('terms of service %s', (_, accepted, CustomTermsOfServiceReAcceptancePeriod, asks) => {
    const config = {
        EnableCustomTermsOfService: 'true',
        CustomTermsOfServiceId: 'a',
        CustomTermsOfServiceReAcceptancePeriod,
    };
    expect(shouldShowTermsOfService(state(accepted, config))).toBe(asks);
});

const inMinutes = (minutes: number) => new Date(Date.now() + minutes * 60_000).toISOString();

// A missing time counts as expired, but one that cannot be parsed does not.
it.each([
    ['today', inMinutes(-1), true],
    ['today', inMinutes(1), false],
    ['today', undefined, true],
    ['today', 'no date', false],
    ['', inMinutes(-1), false],
])('a status set for "%s" until %s has expired: %s', (duration, expires_at, expired) => {
    expect(isCustomStatusExpired(state({}), {emoji: '', text: '', duration, expires_at})).toBe(expired);
});

it.each([
    ['{"emoji":"tea"}', {emoji: 'tea'}],
    ['null', undefined],
    ['{', undefined],
])('reads the custom status %s', (customStatus, status) => {
    expect(makeGetCustomStatus()(state({props: {customStatus}}))).toEqual(status);
});

// The manual zone counts only if zones are enabled and the automatic one is off. Otherwise the
// device's zone is expected, not the stored `Asia/Tokyo`.
it.each([
    ['true', 'true', 'Europe/Oslo'],
    ['true', 'false', 'Europe/Rome'],
    ['false', 'false', 'Europe/Oslo'],
])('time zones enabled: %s, automatic: %s', (ExperimentalTimezone, useAutomaticTimezone, zone) => {
    const timezone = {useAutomaticTimezone, automaticTimezone: 'Asia/Tokyo', manualTimezone: 'Europe/Rome'};
    expect(getCurrentUserTimezone(state({timezone}, {ExperimentalTimezone}))).toBe(zone);
});
