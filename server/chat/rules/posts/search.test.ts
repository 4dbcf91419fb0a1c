/*
 * Runs message searches against one sample chat and compares the messages found, including their
 * order. The posts are created while the module loads, and each table row then searches them as
 * one user. Rows share this chat and its clock, so another message in the setup can change the
 * results of several rows. The last test adds its own posts after the table has run, to check the
 * page limit and the matched words.
 */
import {expect, test} from 'vitest';
import {smallChat} from '../../../sample/small';
import {byName} from '../../by_name';
import {createDirectChannel} from '../channels/conversations';
import {createPost} from './posts';
import {searchPosts} from './search';

const MIDNIGHT = Date.parse('2024-05-10T00:00:00Z');
/**
 * The clock reads this variable on each call, so assigning to it later dates the posts that
 * follow. One second before midnight UTC is still 9 May, but with an offset of 3600 seconds, 10
 * May starts at 23:00 UTC and includes these posts.
 */
let now = MIDNIGHT - 1000;
const chat = smallChat({siteUrl: '', clock: () => now});
const {user, channel} = byName(chat);
const postMessage = (author: string, channelName: string, message: string) =>
    createPost(chat, user(author), {channel_id: channel(channelName).id, message});

postMessage('ada', 'budget', 'secret cake');
postMessage('ben', 'planning', 'red cake');
postMessage('ben', 'planning', 'Saint Mary’s, side entrance');
// Only ada and ben are members here, so gil's search for "cake" must not return it.
createPost(chat, user('ben'), {channel_id: createDirectChannel(chat, user('ada'), user('ben')).id, message: 'cake?'});
postMessage('cleo', 'books', '今日は天気がいい #weather');
postMessage('cleo', 'books', '날씨가 좋다');
postMessage('cleo', 'books', 'हिन्दी, İSTANBUL’da');
// "proj-123" matches between the slash and the question mark, while "proj-12" fails because a
// digit follows it.
postMessage('cleo', 'books', 'See https://example.org/browse/PROJ-123?a=1');
postMessage('cleo', 'books', 'Kerbs & Co. (§ 104 Abs. 3): zwei Wochen');
postMessage('cleo', 'books', '`vi /etc/nginx/nginx.conf`');
postMessage('cleo', 'books', 'Agenda: the shed, new tools');
createPost(chat, user('cleo'), {
    channel_id: channel('books').id,
    message: 'News',
    props: {attachments: [{text: 'Frost tonight, @ben.'}]},
});
// From here on posts fall on 10 May in UTC, which "after:2024-05-09" needs.
now = MIDNIGHT + 1000;
postMessage('ada', 'planning', 'Green CAKES, tea!');
postMessage('gil', 'planning', 'green tea @ada');

test.each([
    ['ada', 'cake', {}, ['cake?', 'red cake', 'secret cake']],
    ['gil', 'cake', {}, ['red cake']],
    ['ada', 'cake*', {}, ['Green CAKES, tea!', 'cake?', 'red cake', 'secret cake']],
    ['ada', 'green tea', {}, ['green tea @ada', 'Green CAKES, tea!']],
    ['ada', '"green tea"', {}, ['green tea @ada']],
    ['ada', '"ed cake"', {}, []],
    ['ada', '"red cake', {}, ['red cake']],
    ['ben', 'agenda: tools, shed?', {}, ['Agenda: the shed, new tools']],
    ['ben', 'frost @ben', {}, ['News']],
    ['ada', "“side entrance” mary's", {}, ['Saint Mary’s, side entrance']],
    ['ada', 'secret red', {is_or_search: true}, ['red cake', 'secret cake']],
    ['ada', 'from:@ben cake', {}, ['cake?', 'red cake']],
    ['ada', 'from: ben from: ada cake -in:budget', {}, ['cake?', 'red cake']],
    ['ada', 'cake -red', {}, ['cake?', 'secret cake']],
    ['ada', 'cake in: @ben', {}, ['cake?']],
    ['ben', '天気', {}, ['今日は天気がいい #weather']],
    ['ben', '날씨', {}, ['날씨가 좋다']],
    ['ben', 'हिन्दी istanbul', {}, ['हिन्दी, İSTANBUL’da']],
    ['ben', '#weather', {}, ['今日は天気がいい #weather']],
    ['ben', 'proj-123', {}, ['See https://example.org/browse/PROJ-123?a=1']],
    ['ben', 'proj-12', {}, []],
    ['ben', 'vi nginx.conf', {}, ['`vi /etc/nginx/nginx.conf`']],
    ['ben', 'nginx.c*', {}, ['`vi /etc/nginx/nginx.conf`']],
    ['ben', '„zwei Wochen“', {}, ['Kerbs & Co. (§ 104 Abs. 3): zwei Wochen']],
    ['ben', '&', {}, ['Kerbs & Co. (§ 104 Abs. 3): zwei Wochen']],
    ['ada', 'in:budget', {is_or_search: true}, ['secret cake']],
    ['ada', 'in:planning after:2024-05-09', {}, ['green tea @ada', 'Green CAKES, tea!']],
    ['ada', 'cake on: 2024-05-10', {time_zone_offset: 3600}, ['cake?', 'red cake', 'secret cake']],
    ['ada', '@ada ', {is_or_search: true, per_page: 1}, ['green tea @ada']],
    ['ada', ' ', {}, []],
])('%s finds "%s" with %j', async (username, terms, options, expected) => {
    const {order, posts} = await searchPosts(chat, user(username), '', {terms, ...options});
    expect(order.map(id => posts[id]?.message)).toEqual(expected);
});

test('returns at most 200 messages, with each found word once', async () => {
    for (let index = 0; index < 201; index++) {
        postMessage('ben', 'books', `wood wool ${index}`);
    }
    // "wo*" and "w*" each match both words and "wool" matches again, so five hits must shrink to
    // two.
    const {order, posts, matches} = await searchPosts(chat, user('ben'), '', {terms: 'wo* w* wool', per_page: 1000});
    expect(order).toHaveLength(200);
    expect(posts[order[0] ?? '']?.message).toBe('wood wool 200');
    expect(matches?.[order[0] ?? '']).toEqual(['wood', 'wool']);
});
