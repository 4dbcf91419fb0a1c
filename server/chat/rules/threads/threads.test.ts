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

const say = (author: string, message: string, root_id = root.id) =>
    createPost(chat, of.user(author), {channel_id: of.channel('planning').id, message, root_id});

/** The user's newest thread as [unread replies, unread mentions], and the totals of all threads. */
function threadsOf(username: string) {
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
    for (const name of ['ada', 'ben', 'gil']) {
        readAllThreads(chat, of.user(name), of.channel('planning').team_id);
    }
    root = say('ada', 'Who brings cake?', '');
});

test('whoever starts, answers or is mentioned in a thread follows it from there on', () => {
    expect(threadsOf('ada')).toEqual({unread: undefined, totals: [1, 0, 0]});
    say('ben', 'I do');
    say('ben', 'Or @gil does');
    expect(threadsOf('ada')).toEqual({unread: [2, 0], totals: [2, 1, 0]});
    expect(threadsOf('ben')).toEqual({unread: [0, 0], totals: [2, 0, 0]});
    expect(threadsOf('gil')).toEqual({unread: [1, 1], totals: [1, 1, 1]});
});

test('reading moves the mark, also back to a reply that is to stay unread', () => {
    const team = of.channel('planning').team_id;
    const first = say('ben', 'I do');
    const second = say('ben', '@ada, will you help?');
    readThread(chat, of.user('ada'), team, root, chat.now());
    expect(threadsOf('ada').unread).toEqual([0, 0]);
    readThread(chat, of.user('ada'), team, root, second.create_at);
    expect(threadsOf('ada').unread).toEqual([1, 1]);
    readThread(chat, of.user('ada'), team, root, first.create_at);
    deletePost(chat, second);
    expect(threadsOf('ada').unread).toEqual([1, 0]);
});

test('a thread that is not followed any more stays out until it mentions the user', () => {
    say('ben', 'I do');
    followThread(chat, of.user('ada'), of.channel('planning').team_id, root, false);
    say('ben', 'Or not');
    expect(threadsOf('ada').unread).toBeUndefined();
    say('ben', '@ada?');
    expect(threadsOf('ada').unread?.[1]).toBe(1);
});
