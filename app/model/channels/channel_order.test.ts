/*
 * Checks the orders in which channels are listed. The first two tests use the comparison functions
 * directly, by display name and by type. The last one goes through `getSortKeys` and `sortByKeys`,
 * which take memberships and last posts into account and return ids.
 */
import {expect, it} from 'vitest';
import type {PostRecord} from '@/model/posts/types';
import {getSortKeys, sortByKeys, sortChannelsByDisplayName, sortChannelsByTypeAndDisplayName} from './channel_order';
import type {ChannelMemberRecord, ChannelRecord} from './types';

const channel = (id: string, fields: Partial<ChannelRecord> = {}) =>
    ({id, name: id, display_name: id, type: 'O', last_post_at: 0, ...fields}) as ChannelRecord;

const ids = (channels: ChannelRecord[]) => channels.map(({id}) => id);

it('sorts by display name with numbers by value, then by name', () => {
    // "Room 2" comes before "room 10" because 2 is less than 10. The two called "Same" are told
    // apart by their names, "a" and "z".
    const channels = [
        channel('z', {display_name: 'Same'}),
        channel('ten', {display_name: 'room 10'}),
        channel('a', {display_name: 'Same'}),
        channel('two', {display_name: 'Room 2'}),
    ];
    expect(ids(channels.sort((a, b) => sortChannelsByDisplayName('en', a, b)))).toEqual(['two', 'ten', 'a', 'z']);
});

it('sorts by type, then by name without punctuation', () => {
    // "#ops" and "ops" are equal without punctuation, so the names "1" and "2" decide. "ann" still
    // follows "private", as the type counts first.
    const channels = [
        channel('group', {type: 'G', display_name: 'Bea, Cid'}),
        channel('direct', {type: 'D', display_name: 'ann'}),
        channel('private', {type: 'P'}),
        channel('2', {display_name: '#ops'}),
        channel('1', {display_name: 'ops'}),
        channel('news', {display_name: '(news)'}),
    ];
    expect(ids(channels.sort((a, b) => sortChannelsByTypeAndDisplayName('en', a, b)))).toEqual([
        'news',
        '1',
        '2',
        'private',
        'direct',
        'group',
    ]);
});

const lists = [
    channel('muted', {last_post_at: 9}),
    channel('same', {last_post_at: 5}),
    channel('plain', {last_post_at: 1}),
    channel('mentioned', {last_post_at: 2}),
];
/**
 * Both have a mention, but `mark_unread` makes the first one muted. It goes last despite its
 * newest post, unless mentions come first.
 */
const memberships = {
    muted: {mention_count: 1, notify_props: {mark_unread: 'mention'}} as ChannelMemberRecord,
    mentioned: {mention_count: 1} as ChannelMemberRecord,
};
// Newer than the channel record.
const lastPosts = {plain: {create_at: 5} as PostRecord};

it.each([
    ['alpha', false, ['mentioned', 'plain', 'same', 'muted']],
    ['alpha', true, ['mentioned', 'muted', 'plain', 'same']],
    ['recent', false, ['same', 'plain', 'mentioned', 'muted']],
])('sorts muted channels by %s, with mentions first: %s', (sorting, mentionsFirst, expected) => {
    // By "recent", "plain" counts as 5 through its last post, not 1. That ties with "same", which
    // stays ahead as in `lists`.
    expect(sortByKeys(getSortKeys(lists, {memberships, lastPosts, sorting, mentionsFirst}), 'en')).toEqual(expected);
});
