import {describe, expect, it} from 'vitest';
import type {PostRecord} from '@/model/posts/types';
import type {UserThreadRecord} from '@/model/threads';
import type {ThreadsState} from '@/store/state';
import type {Action, ActionOf} from '../actions';
import {threads} from './threads';

const apply = (...actions: Action[]) => actions.reduce<ThreadsState | undefined>(threads, undefined) as ThreadsState;

const root = (id: string, fields: Partial<PostRecord> = {}) =>
    ({id, root_id: '', channel_id: `room of ${id}`, update_at: 1, ...fields}) as PostRecord;

const thread = (id: string, unread = 0) =>
    ({id, unread_replies: unread, unread_mentions: unread, post: root(id)}) as UserThreadRecord;

const follow = (id: string, following: boolean): Action => ({
    type: 'FOLLOW_CHANGED_THREAD',
    data: {id, team_id: 't', following},
});

const page = (team_id: string, list: UserThreadRecord[], removeOldThreads = false): Action => ({
    type: 'RECEIVED_THREADS',
    data: {threads: list, team_id, removeOldThreads, total: 5, total_unread_threads: 2, total_unread_mentions: 4},
});

const read = (fields: Partial<ActionOf<'READ_CHANGED_THREAD'>['data']>): Action => ({
    type: 'READ_CHANGED_THREAD',
    data: {
        id: 'a',
        teamId: 't',
        lastViewedAt: 9,
        prevUnreadReplies: 0,
        newUnreadReplies: 0,
        prevUnreadMentions: 0,
        newUnreadMentions: 0,
        ...fields,
    },
});

const loaded = [page('t', [thread('a', 1), thread('b', 2)]), page('u', [thread('c', 3)])];

describe("a team's counts", () => {
    it.each<[string, Action, number, number]>([
        ['grow when a thread becomes unread', read({newUnreadReplies: 3, newUnreadMentions: 1}), 3, 5],
        ['count a thread once', read({prevUnreadReplies: 3, newUnreadReplies: 5}), 2, 4],
        ['shrink when a thread is read', read({prevUnreadReplies: 5, prevUnreadMentions: 2}), 1, 2],
        ['shrink when a thread is deleted', {type: 'POST_DELETED', data: root('a')}, 1, 3],
        ['shrink when a thread is no longer followed', follow('a', false), 1, 3],
        ['shrink when the channel is left', {type: 'LEAVE_CHANNEL', data: {id: 'room of a'}}, 1, 3],
        ['are 0 when all threads are read', {type: 'ALL_TEAM_THREADS_READ', data: {team_id: 't'}}, 0, 0],
    ])('%s', (_, action, unreadThreads, unreadMentions) => {
        const {t, u} = apply(...loaded, action).counts;
        expect(t).toEqual({total: 5, total_unread_threads: unreadThreads, total_unread_mentions: unreadMentions});
        expect(u?.total_unread_threads).toBe(2);
    });
});

it('appends a page of threads, or replaces the list by it', () => {
    const more = [thread('b'), thread('d')];
    expect(apply(...loaded, page('t', more)).threadsInTeam.t).toEqual(['a', 'b', 'd']);
    expect(apply(...loaded, page('t', more, true)).threadsInTeam.t).toEqual(['b', 'd']);
});

it('stores the fields from events about a thread that was never loaded', () => {
    expect(apply(follow('x', true)).threads).toEqual({x: {is_following: true}});
});

it.each([
    ['a new reply', {reply_count: 3, last_reply_at: 2}],
    ['the deletion of all replies', {reply_count: 0, last_reply_at: 0, participants: []}],
])('updates a thread from its root post after %s', (_, summary) => {
    const data = root('a', {update_at: 2, ...summary});
    const {a} = apply(...loaded, {type: 'RECEIVED_POST', data}).threads;
    expect(a).toMatchObject({...summary, unread_replies: 1});
});
