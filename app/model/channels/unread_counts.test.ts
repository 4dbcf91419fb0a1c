/*
 * Checks when a channel counts as unread, by overriding fields of a member who has read 8 of 10
 * posts but all 5 root posts.
 */
import {expect, it} from 'vitest';
import type {ChannelMemberRecord, ChannelRecord} from './types';
import {isUnreadChannel} from './unread_counts';

it.each([
    ['plain posts', {}, false, true],
    ['plain posts while muted', {notify_props: {mark_unread: 'mention'}}, false, false],
    ['a mention while muted', {notify_props: {mark_unread: 'mention'}, mention_count: 1}, false, true],
    ['replies alone while threads are collapsed', {mention_count: 1}, true, false],
    ['more posts seen than there are', {msg_count: 12}, false, false],
    ['a membership of which only a time is known', {notify_props: undefined, msg_count: undefined}, false, false],
])('tells whether a channel is unread by %s', (_, fields, collapsedThreads, expected) => {
    const channel = {id: 'c', total_msg_count: 10, total_msg_count_root: 5} as ChannelRecord;
    const member = {msg_count: 8, msg_count_root: 5, mention_count: 0, mention_count_root: 0, notify_props: {}};
    // The spread also copies an explicit undefined. For `msg_count`, 10 minus undefined is NaN,
    // which `getMsgCountInChannel` turns into 0, so the channel counts as read.
    const memberships = {c: {...member, ...fields} as ChannelMemberRecord};
    expect(isUnreadChannel(memberships, channel, collapsedThreads)).toBe(expected);
});
