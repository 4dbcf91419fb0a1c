/*
 * Checks the sorted channel lists and the sections built from them against one shared `state`. A
 * test that needs a later situation passes `state` to `run` with more actions and reads the state
 * that comes back. Lists are compared as joined strings where their order matters, and with `toBe`
 * where a list must stay the very same array, because the selectors promise both.
 */
import {expect, it, vi} from 'vitest';
import type {PostRecord} from '@/model/posts/types';
import type {GlobalState} from '@/store/state';
import * as variants from '@/unused/selectors/section_variants';
import {getDirectAndGroupChannels, getGroupOrDirectChannelVisibility} from '@/unused/selectors/sidebar_channels';
import {channel, member, run, signedIn, user} from '../../../../test/support/channels';
import {getOrderedChannelIds, getSortedFavoriteChannelIds, getSortedUnreadChannelIds} from './legacy_sections';
import {getDirectChannels} from './sidebar_channels';

/**
 * For `direct_channel_show` the name is the teammate's user id, while for the other two categories
 * it is a channel id.
 */
const show = (category: string, name: string) => ({user_id: 'me', category, name, value: 'true'});

/**
 * Some entries exist to be left out. `joinable` is a favourite without a membership, so no list of
 * the user's channels may show it. `closed` is chosen just like `dm`, but its teammate bob is
 * created with a 5 where ann has none, and it must stay hidden.
 */
const state = signedIn(
    [
        ...['b', 'a', 'favorite', 'unread', 'muted', 'mentioned', 'joinable'].map(id => channel(id)),
        channel('secret', 'P'),
        channel('dm', 'D', {name: 'ann__me', display_name: ''}),
        channel('closed', 'D', {name: 'bob__me', display_name: ''}),
        channel('group', 'G', {display_name: 'ann, bob'}),
    ],
    [
        ...['b', 'a', 'favorite', 'secret', 'dm', 'closed', 'group'].map(id => member(id)),
        member('unread', 2),
        member('muted', 2, 1, {notify_props: {mark_unread: 'mention'}}),
        member('mentioned', 1, 1),
    ],
    {type: 'RECEIVED_PROFILES_LIST', data: [user('ann'), user('bob', 5)]},
    {type: 'RECEIVED_PROFILES_LIST_IN_CHANNEL', id: 'group', data: [user('me'), user('bob', 5), user('ann')]},
    {
        type: 'RECEIVED_PREFERENCES',
        data: [
            show('favorite_channel', 'favorite'),
            show('favorite_channel', 'joinable'),
            show('direct_channel_show', 'ann'),
            show('direct_channel_show', 'bob'),
            show('group_channel_show', 'group'),
        ],
    },
);

const sections = (now: GlobalState, grouping = 'by_type', sorting = 'alpha') =>
    getOrderedChannelIds(now, null, {grouping, sorting});

/**
 * Joining the ids makes a wrong order fail as well as a wrong member. The order of the sections
 * themselves is not compared.
 */
const contents = (...args: Parameters<typeof sections>) =>
    Object.fromEntries(sections(...args).map(({type, items}) => [type, items.join(' ')]));

it('shows each channel in one section', () => {
    const atTop = {unreads: 'mentioned muted unread', favorite: 'favorite'};
    expect(contents(state)).toEqual({...atTop, public: 'a b', private: 'secret', direct: 'dm group'});
    // An empty grouping doesn't trigger the default `by_type`, so the three lower sections become
    // one. Conversations sort by the names shown: "ann" for `dm` and "ann, bob" for `group` both
    // fall between a and b.
    expect(contents(state, '')).toEqual({...atTop, alpha: 'a dm group b secret'});
});

it('puts a channel first for a mention in a reply, unless threads are collapsed', () => {
    // Only `mention_count` rises to 1, and the mention argument before it stays 0, which is how a
    // mention in a reply looks. `unread` then joins the channels with mentions and passes `muted`,
    // which comes last among them. With collapsed threads the reply no longer counts and the first
    // order returns.
    const mentioned = run(state, {
        type: 'RECEIVED_MY_CHANNEL_MEMBER',
        data: member('unread', 2, 0, {mention_count: 1}),
    });
    expect(contents(mentioned).unreads).toBe('mentioned unread muted');
    const data = {CollapsedThreads: 'always_on', FeatureFlagCollapsedThreads: 'true'};
    expect(contents(run(mentioned, {type: 'CLIENT_CONFIG_RECEIVED', data})).unreads).toBe('mentioned muted unread');
});

// `muted` ends the lists sorted purely by name, but in the last row its mention puts it before
// `unread`.
it.each([
    ['public channels', variants.getPublicChannelIds, 'a b favorite mentioned unread muted'],
    ['those without favourites', variants.getSortedPublicChannelWithUnreadsIds, 'a b mentioned unread muted'],
    ['private channels', variants.getPrivateChannelIds, 'secret'],
    ['conversations', variants.getDirectChannelIds, 'dm group'],
    ['all channels', variants.getAllChannelIds, 'a dm group b favorite mentioned secret unread muted'],
    ['favourites', variants.getFavoriteChannelIds, 'favorite'],
    ['unread channels by name', variants.getMapAndSortedUnreadChannelIds, 'mentioned muted unread'],
])('lists %s, including those that other sections list', (_, getIds, expected) => {
    expect(getIds(state).join(' ')).toBe(expected);
});

it('knows the conversations that the sidebar hides', () => {
    const shown = getDirectAndGroupChannels(state).map(({id}) => [id, getGroupOrDirectChannelVisibility(state, id)]);
    expect(Object.fromEntries(shown)).toEqual({dm: true, closed: false, group: true});
});

it('keeps the open channel among the unread ones', () => {
    const unread = getSortedUnreadChannelIds(state);
    // The argument is a new object, yet the same array must come back, since the open channel is
    // in the list already.
    expect(getSortedUnreadChannelIds(state, {id: 'unread'})).toBe(unread);
    expect(getSortedUnreadChannelIds(state, {id: 'a'})).toEqual([...unread, 'a']);
    // A kept channel that had mentions ranks with those that have them now, so `a` must come
    // before `muted` and `unread`. Its place relative to `mentioned` is left open.
    expect(getSortedUnreadChannelIds(state, {id: 'a', hadMentions: true}).indexOf('a')).toBeLessThan(2);
});

it('names conversations after their members', () => {
    // The group comes first because this list is unsorted and takes groups before direct channels.
    expect(getDirectChannels(state).map(({display_name}) => display_name)).toEqual(['ann, bob', 'ann']);
});

it('keeps its lists without sorting when a post moves no channel', () => {
    const before = [sections(state), getSortedFavoriteChannelIds(state), getSortedUnreadChannelIds(state)];
    // `compare` is a getter on the prototype, so the spy notices each sort that fetches it. It is
    // set up after the first reads, whose sorting must not count.
    const compare = vi.spyOn(Intl.Collator.prototype, 'compare', 'get');
    const post = {id: 'p', channel_id: 'unread', root_id: '', user_id: 'ann', create_at: 9, update_at: 9} as PostRecord;
    const now = run(
        state,
        {type: 'RECEIVED_NEW_POST', data: post},
        {
            type: 'POSTS_COUNTED',
            data: {channelId: 'unread', posts: [{id: 'new', time: 99, isRoot: true, mentionsUser: false}]},
        },
    );
    expect(sections(now)).toBe(before[0]);
    expect(compare).not.toHaveBeenCalled();

    // Reading other lists in between must not clear the memo.
    expect(getSortedUnreadChannelIds(now)).toBe(before[2]);
    expect(getSortedFavoriteChannelIds(now)).toBe(before[1]);
    expect(sections(now)).toBe(before[0]);
});
