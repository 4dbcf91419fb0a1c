/*
 * Checks when a conversation disappears from the sidebar by itself, and whether the setting for
 * this is on. Each case of the first table changes a few values of a conversation that would be
 * closed, so the change alone explains the result. The second table combines server version,
 * server setting and user preference.
 */
import {expect, it} from 'vitest';
import type {ChannelRecord} from '@/model/channels/types';
import {closesUnusedConversations, isAutoClosed} from './conversations';

/**
 * In milliseconds, like the times of channels and posts.
 */
const DAY = 86_400_000;
/**
 * A fixed clock, so that results don't depend on when the tests run. Day 100 leaves room for times
 * in the past: `ago(8)` is day 92.
 */
const NOW = 100 * DAY;
const ago = (days: number) => NOW - days * DAY;

/**
 * Builds a preference map from keys and plain values. Numbers become texts, as in real records;
 * the other fields are left empty because the key already holds category and name.
 */
const preferences = (values: Record<string, number | string>) =>
    Object.fromEntries(
        Object.entries(values).map(([key, value]) => [
            key,
            {user_id: '', category: '', name: '', value: String(value)},
        ]),
    );

/**
 * `lastPost` and `deactivated` count days before `NOW`; a `deactivated` of 0 means that the
 * teammate is active.
 */
const unused = {lastPost: 8, deactivated: 0, current: '', version: '6.0.0', values: {}};

it.each([
    ['a conversation without activity for a week', {}, true],
    ['not one with a recent post', {lastPost: 6}, false],
    ['not one that was opened lately', {values: {'channel_open_time--c': ago(6)}}, false],
    ['not one that was viewed lately', {values: {'channel_approximate_view_time--c': ago(6)}}, false],
    ['not a favourite', {values: {'favorite_channel--c': 'true'}}, false],
    [
        'no conversation if the user has disabled it',
        {values: {'sidebar_settings--close_unused_direct_messages': ''}},
        false,
    ],
    ['no conversation on an old server without the setting', {version: '5.37.0'}, false],
    [
        'a conversation with a deactivated user, regardless of the settings',
        {deactivated: 2, version: '', lastPost: 3},
        true,
    ],
    [
        'not a conversation with a deactivated user while it is open',
        {deactivated: 2, version: '', lastPost: 3, current: 'c'},
        false,
    ],
    [
        'not a conversation that was opened after the deactivation',
        {
            deactivated: 2,
            lastPost: 3,
            values: {'channel_open_time--c': ago(1)},
        },
        false,
    ],
])('closes %s', (_, change, expected) => {
    // The spread is shallow: a case with its own `values` replaces the whole object.
    const {lastPost, deactivated, current, version, values} = {...unused, ...change};
    const channel = {id: 'c', last_post_at: ago(lastPost)} as ChannelRecord;
    // Keeps 0 as 0. Without the check, `ago(0)` would be `NOW`, and an active teammate would seem
    // deactivated at this moment.
    const deactivatedAt = deactivated && ago(deactivated);
    const view = {
        config: {},
        preferences: preferences(values),
        currentChannelId: current,
        now: NOW,
        serverVersion: version,
    };
    expect(isAutoClosed(channel, {deactivatedAt}, view)).toBe(expected);
});

it.each([
    ['5.39.0', 'false', undefined, false],
    ['5.39.0', 'true', undefined, true],
    ['6.0.0', undefined, undefined, true],
    ['6.0.0', 'true', 'never', false],
])(
    'closes unused direct messages on %s with the setting %s and the preference %s: %s',
    (version, CloseUnusedDirectMessages, chosen, expected) => {
        // Without a choice the map has no entry at all, which differs from an entry with an empty
        // value.
        const values: Record<string, string> = chosen ? {'sidebar_settings--close_unused_direct_messages': chosen} : {};
        expect(closesUnusedConversations({CloseUnusedDirectMessages}, preferences(values), version)).toBe(expected);
    },
);
