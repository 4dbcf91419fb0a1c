/*
 * Posts replies into a sample chat and reads followers and unread counts back through
 * `listThreads`. Before each test, `root` has no replies and thus no followers; `createPost` and
 * the thread functions then build up its memberships. A reply is unread if it isn't older than the
 * user's `last_viewed_at`, so the order of posts and reads matters.
 */
import {beforeEach, expect, test} from 'vitest';
import type {PostRecord} from '@/model/posts/types';
import {smallChat} from '../../../sample/small';
import {byName} from '../../by_name';
import type {Chat} from '../../chat';
import {createPost, deletePost} from '../posts/posts';
import {followThread, listThreads, readAllThreads, readThread} from './threads';

let chat: Chat;
let root: PostRecord;
let of: ReturnType<typeof byName>;

/**
 * The default is evaluated at each call, so replies go to the current `root`. The post that
 * becomes `root` must pass its own value.
 */
const postMessage = (author: string, message: string, root_id = root.id) =>
    createPost(chat, of.user(author), {channel_id: of.channel('planning').id, message, root_id});

/** Returns [unread replies, unread mentions] of the thread `root`, and the totals of all threads. */
function getThreadCounts(username: string) {
    const {threads, ...totals} = listThreads(chat, of.user(username), of.channel('planning').team_id, {
        before: '',
        after: '',
        size: 30,
        since: 0,
        unread: false,
        deleted: false,
        extended: false,
    });
    const [newest] = threads;
    return {
        unread: newest?.id === root.id ? [newest.unread_replies, newest.unread_mentions] : undefined,
        totals: Object.values(totals),
    };
}

beforeEach(() => {
    chat = smallChat({siteUrl: ''});
    chat.db.config.CollapsedThreads = 'always_on';
    of = byName(chat);
    // Clears what is unread in the sample's own threads, so that the unread totals come from
    // `root` alone.
    for (const name of ['ada', 'ben', 'gil']) {
        readAllThreads(chat, of.user(name), of.channel('planning').team_id);
    }
    root = postMessage('ada', 'Who brings cake?', '');
});

test('users who start, answer or are mentioned in a thread follow it from there on', () => {
    expect(getThreadCounts('ada')).toEqual({unread: undefined, totals: [1, 0, 0]});
    postMessage('ben', 'I do');
    postMessage('ben', 'Or @gil does');
    expect(getThreadCounts('ada')).toEqual({unread: [2, 0], totals: [2, 1, 0]});
    expect(getThreadCounts('ben')).toEqual({unread: [0, 0], totals: [2, 0, 0]});
    // The membership of gil starts at the second reply, which has the mention, so the first isn't
    // counted. That of ada starts at the first, hence 2.
    expect(getThreadCounts('gil')).toEqual({unread: [1, 1], totals: [1, 1, 1]});
});

test('marks a thread as read, or as unread from a reply on', () => {
    const team = of.channel('planning').team_id;
    const first = postMessage('ben', 'I do');
    const second = postMessage('ben', '@ada, will you help?');
    readThread(chat, of.user('ada'), team, root, chat.now());
    expect(getThreadCounts('ada').unread).toEqual([0, 0]);
    // A reply created exactly at the given time counts as unread, so `second` and its mention
    // return.
    readThread(chat, of.user('ada'), team, root, second.create_at);
    expect(getThreadCounts('ada').unread).toEqual([1, 1]);
    readThread(chat, of.user('ada'), team, root, first.create_at);
    deletePost(chat, second);
    expect(getThreadCounts('ada').unread).toEqual([1, 0]);
});

test('leaves out a thread after unfollowing it, until the user is mentioned there', () => {
    postMessage('ben', 'I do');
    // The membership stays, with `following` false, so the next reply doesn't add ada again as the
    // thread's author.
    followThread(chat, of.user('ada'), of.channel('planning').team_id, root, false);
    postMessage('ben', 'Or not');
    expect(getThreadCounts('ada').unread).toBeUndefined();
    postMessage('ben', '@ada?');
    expect(getThreadCounts('ada').unread?.[1]).toBe(1);
});
