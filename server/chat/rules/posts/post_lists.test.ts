/*
 * Fills one channel with five posts and a reply, then checks which ids the lists return, in which
 * order and with which neighbours. The tests share these posts, and the last one edits, deletes
 * and adds some, so it has to stay behind the others.
 */
import {expect, test} from 'vitest';
import {smallChat} from '../../../sample/small';
import {byName} from '../../by_name';
import {getPostPage, getPostsSince, WITH_THREADS} from './post_lists';
import {createPost, deletePost, editPost} from './posts';
import {addReaction} from './reactions';

const chat = smallChat({siteUrl: ''});
const {user, channel} = byName(chat);
const ada = user('ada');
const {id: channel_id} = channel('books');
// The lists read a channel's posts from here, so emptying it leaves only the posts created below.
chat.db.channelPosts.set(channel_id, []);

/**
 * `before` and `after` are found by comparing `create_at`, so the expected pages need a later time
 * for each post than for the one before it.
 */
const [a, b, c, d, e] = ['a', 'b', 'c', 'd', 'e'].map(message => createPost(chat, ada, {channel_id, message}));
const reply = createPost(chat, ada, {channel_id, message: 'reply', root_id: b?.id});
const getMessages = (ids: readonly string[]) => ids.map(id => chat.db.posts.get(id)?.message).join(' ');

// The sorted posts are a, b, c, d, e, reply. For page 1 of size 2 before d, the end is 3 - 2 = 1
// and the start is limited to 0, which leaves a, with b as the next post. After b, page 1 of size
// 9 would start at 11, but is limited to 6: it is empty, and the reply comes before it.
test.each([
    ['the newest posts', {page: 0, size: 3}, 'reply e d', undefined, c],
    ['older posts', {page: 1, size: 3}, 'c b a', d, undefined],
    ['no posts before the oldest', {page: 2, size: 3}, '', a, undefined],
    ['the posts before another', {page: 0, size: 2, before: d}, 'c b', d, a],
    ['the oldest posts before another', {page: 1, size: 2, before: d}, 'a', b, undefined],
    ['the posts after another', {page: 0, size: 2, after: b}, 'd c', e, b],
    ['no posts after the newest', {page: 1, size: 9, after: b}, '', undefined, reply],
])('returns a page with %s', (_name, page, words, next, previous) => {
    const list = getPostPage(chat, ada, channel_id, page, WITH_THREADS);
    expect(getMessages(list.order)).toBe(words);
    expect([list.next_post_id, list.prev_post_id]).toEqual([next?.id ?? '', previous?.id ?? '']);
});

test('adds the threads of replies, and leaves out replies when threads are collapsed', () => {
    const page = {page: 0, size: 1};
    expect(Object.keys(getPostPage(chat, ada, channel_id, page, WITH_THREADS).posts)).toEqual([reply.id, b?.id]);

    const collapsed = {...WITH_THREADS, collapsedThreads: true};
    const list = getPostPage(chat, ada, channel_id, {page: 0, size: 9}, collapsed);
    expect(getMessages(list.order)).toBe('e d c b a');
    expect(list.posts[b?.id ?? '']).toMatchObject({
        reply_count: 1,
        last_reply_at: reply.create_at,
        participants: [{id: ada.id}],
        is_following: true,
    });
});

test('the posts since a time include edited and deleted posts, and those with new replies or reactions', () => {
    const since = chat.now();
    const getChangedMessages = () => getMessages(getPostsSince(chat, ada, channel_id, since, WITH_THREADS).order);
    expect(getChangedMessages()).toBe('');
    if (a && c && d && e) {
        editPost(chat, a, 'A');
        deletePost(chat, c);
        addReaction(chat, ada, d, 'tada');
        createPost(chat, ada, {channel_id, message: 'new', root_id: e.id});
    }
    // The order is that of creation, not of the changes, so the edited a stays last. The deleted c
    // is included, and e is there only because of its new reply.
    expect(getChangedMessages()).toBe('new e d c A');
});
