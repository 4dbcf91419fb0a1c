/*
 * Checks thread order, lookup of single threads, the team of a thread and the counts. Cases pass
 * their own stored threads or counts to one state factory, whose posts, channels and list of the
 * team's thread ids stay fixed.
 */
import {expect, it} from 'vitest';
import type {StoredThread} from '@/model/threads';
import type {GlobalState} from '@/store/state';
import {immutableMap} from '@/utils/immutable_map';
import {
    getTeamThreadCounts,
    getThread,
    getThreadOrderInCurrentTeam,
    getThreadTeamId,
    getUnreadThreadOrderInCurrentTeam,
} from './threads';

/**
 * The team's list names "gone", but no case stores that thread, so an order has to skip it.
 */
const state = (threads: Record<string, StoredThread>, counts = {}) =>
    ({
        entities: {
            threads: {threads, threadsInTeam: {t: ['a', 'gone', 'b', 'c']}, counts},
            posts: {
                posts: immutableMap({
                    root: {id: 'root', channel_id: 'c', root_id: '', is_following: false, reply_count: 2},
                    reply: {id: 'reply', channel_id: 'dm', root_id: 'root'},
                    dm: {id: 'dm', channel_id: 'dm', root_id: ''},
                    unloaded: {is_following: true},
                }),
            },
            channels: {channels: {c: {team_id: 'other'}, dm: {team_id: ''}}},
            teams: {currentTeamId: 't'},
        },
    }) as unknown as GlobalState;

it('lists followed and unread threads by their latest reply', () => {
    const listed = state({
        a: {last_reply_at: 1, is_following: true},
        b: {last_reply_at: 3, unread_mentions: 2, unread_replies: 0},
        c: {last_reply_at: 2, is_following: true, unread_replies: 1},
    });
    // Reply times 2 and 1 put c before a. b has the latest reply but isn't followed.
    expect(getThreadOrderInCurrentTeam(listed)).toEqual(['c', 'a']);
    // b is listed for its mentions alone, as it has 0 unread replies.
    expect(getUnreadThreadOrderInCurrentTeam(listed)).toEqual(['b', 'c']);
});

it('builds a missing thread record from the root post', () => {
    const blank = state({});
    expect(getThread(blank, 'root')).toBeNull();
    expect(getThread(blank, 'root', true)).toMatchObject({id: 'root', is_following: false, reply_count: 2});
    // The built record is cached by post object, so both calls give the same one.
    expect(getThread(blank, 'root', true)).toBe(getThread(blank, 'root', true));
    // The stored record lacks an id, so the post fills it in, yet the stored true beats the post's
    // false.
    expect(getThread(state({root: {is_following: true}}), 'root', true)).toMatchObject({
        id: 'root',
        is_following: true,
    });
    expect([getThread(blank, 'reply', true), getThread(blank, 'unloaded', true)]).toEqual([null, null]);
});

it('finds the team of a thread, which is the current one for direct messages', () => {
    // A channel without a team and an unknown thread both end at the current team.
    expect(['root', 'dm', 'unknown'].map(id => getThreadTeamId(state({}), id))).toEqual(['other', 't', 't']);
});

it('shows negative counts as 0', () => {
    const counts = {t: {total: 3, total_unread_threads: -1, total_unread_mentions: 2}};
    expect(getTeamThreadCounts(state({}, counts), 't')).toEqual({...counts.t, total_unread_threads: 0});
});
