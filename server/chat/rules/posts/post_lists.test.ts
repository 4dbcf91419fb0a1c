import {expect, test} from 'vitest';
import {smallChat} from '../../../sample/small';
import {byName} from '../../by_name';
import {pageOfPosts, postsSince, WHOLE_THREADS} from './post_lists';
import {createPost, deletePost, editPost} from './posts';
import {addReaction} from './reactions';

const chat = smallChat({siteUrl: ''});
const {user, channel} = byName(chat);
const ada = user('ada');
const {id: channel_id} = channel('books');
chat.db.channelPosts.set(channel_id, []);

const [a, b, c, d, e] = ['a', 'b', 'c', 'd', 'e'].map(message => createPost(chat, ada, {channel_id, message}));
const reply = createPost(chat, ada, {channel_id, message: 'reply', root_id: b?.id});
const wordsOf = (ids: readonly string[]) => ids.map(id => chat.db.posts.get(id)?.message).join(' ');

test.each([
    ['the newest', {page: 0, size: 3}, 'reply e d', undefined, c],
    ['older ones', {page: 1, size: 3}, 'c b a', d, undefined],
    ['nothing left', {page: 2, size: 3}, '', a, undefined],
    ['before a post', {page: 0, size: 2, before: d}, 'c b', d, a],
    ['the oldest before it', {page: 1, size: 2, before: d}, 'a', b, undefined],
    ['after a post', {page: 0, size: 2, after: b}, 'd c', e, b],
    ['nothing newer', {page: 1, size: 9, after: b}, '', undefined, reply],
])('a page with %s', (_name, page, words, next, previous) => {
    const list = pageOfPosts(chat, ada, channel_id, page, WHOLE_THREADS);
    expect(wordsOf(list.order)).toBe(words);
    expect([list.next_post_id, list.prev_post_id]).toEqual([next?.id ?? '', previous?.id ?? '']);
});

test('replies bring their thread along, and stay out where threads are collapsed', () => {
    const page = {page: 0, size: 1};
    expect(Object.keys(pageOfPosts(chat, ada, channel_id, page, WHOLE_THREADS).posts)).toEqual([reply.id, b?.id]);

    const collapsed = {...WHOLE_THREADS, collapsedThreads: true};
    const list = pageOfPosts(chat, ada, channel_id, {page: 0, size: 9}, collapsed);
    expect(wordsOf(list.order)).toBe('e d c b a');
    expect(list.posts[b?.id ?? '']).toMatchObject({
        reply_count: 1,
        last_reply_at: reply.create_at,
        participants: [{id: ada.id}],
        is_following: true,
    });
});

test('what changed since a time includes edited, deleted and answered posts and new reactions', () => {
    const since = chat.now();
    const changed = () => wordsOf(postsSince(chat, ada, channel_id, since, WHOLE_THREADS).order);
    expect(changed()).toBe('');
    if (a && c && d && e) {
        editPost(chat, a, 'A');
        deletePost(chat, c);
        addReaction(chat, ada, d, 'tada');
        createPost(chat, ada, {channel_id, message: 'new', root_id: e.id});
    }
    expect(changed()).toBe('new e d c A');
});
