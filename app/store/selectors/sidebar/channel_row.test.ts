/*
 * Tests when a channel gets a sidebar row and what that row contains. Most cases apply a few
 * actions to one shared state and look at what `getChannelRow` returns for a channel id. Where a
 * listed channel is passed as the third argument, it acts as a search result, for which other
 * rules on archived channels and usernames apply.
 */
import {expect, test} from 'vitest';
import type {Action} from '@/store/actions';
import {channel, member, run, signedIn, user} from '../../../../test/support/channels';
import {type ChannelRow, getChannelRow, type ListedChannel} from './channel_row';

/**
 * Lists of names need an arrow function around this call, since `map(direct)` would pass the index
 * as `delete_at`.
 */
const direct = (name: string, delete_at = 0) => channel(name, 'D', {name: `${name}__me`, display_name: '', delete_at});

/**
 * `stranger` has a direct channel but no loaded profile, so there is no name to show. `gone` is
 * deactivated, although the direct channel itself is not archived.
 */
const state = signedIn(
    [
        channel('plan'),
        channel('quiet'),
        channel('old', 'O', {delete_at: 5}),
        channel('first', 'O', {name: 'town-square'}),
        channel('shared', 'P', {shared: true}),
        ...['ann', 'gone', 'me', 'stranger'].map(name => direct(name)),
    ],
    [
        ...['plan', 'old', 'first', 'shared', 'ann', 'gone', 'me', 'stranger'].map(id => member(id)),
        member('quiet', 3, 2, {notify_props: {mark_unread: 'mention'}}),
    ],
    {type: 'RECEIVED_PROFILES_LIST', data: [user('ann'), user('gone', 5)]},
);

const read = (data: string): Action => ({type: 'SELECT_CHANNEL', data});
const hideFirst: Action = {type: 'CLIENT_CONFIG_RECEIVED', data: {ExperimentalHideTownSquareinLHS: 'true'}};
/**
 * With `mention` for `mark_unread` the channel is muted, and then unread posts count only if
 * `mentions` is above 0.
 */
const inFirst = (unread: number, mentions: number, mark_unread = 'all'): Action => ({
    type: 'RECEIVED_MY_CHANNEL_MEMBER',
    data: member('first', unread, mentions, {notify_props: {mark_unread}}),
});
const favorite = {user_id: 'me', category: 'favorite_channel', name: 'first', value: 'true'};

// A hidden first channel comes back if it is open, a favorite or unread. Muted with 1 unread post
// and 0 mentions it stays hidden, and 1 mention brings it back. For a direct channel the
// teammate's `delete_at` counts, so `gone` has no row until it has an unread post.
test.each<[string, boolean, string, Action[]]>([
    ['a channel', true, 'plan', []],
    ['an unknown channel', false, 'nowhere', []],
    ['an archived channel', false, 'old', []],
    ['the current channel, which is archived', true, 'old', [read('old')]],
    ['a deactivated user', false, 'gone', []],
    [
        'a deactivated user with unread posts',
        true,
        'gone',
        [{type: 'RECEIVED_MY_CHANNEL_MEMBER', data: member('gone', 1)}],
    ],
    ['a user without a name', false, 'stranger', []],
    ['the first channel', true, 'first', []],
    ['a hidden first channel', false, 'first', [hideFirst]],
    ['a hidden first channel that is open', true, 'first', [hideFirst, read('first')]],
    ['a hidden first channel with unread posts', true, 'first', [hideFirst, inFirst(1, 0)]],
    ['a hidden, muted first channel with unread posts', false, 'first', [hideFirst, inFirst(1, 0, 'mention')]],
    ['a hidden, muted first channel with a mention', true, 'first', [hideFirst, inFirst(1, 1, 'mention')]],
    ['a hidden favorite', true, 'first', [hideFirst, {type: 'RECEIVED_PREFERENCES', data: [favorite]}]],
])('%s has a row: %s', (_, hasRow, channelId, actions) => {
    expect(getChannelRow(run(state, ...actions), channelId) !== undefined).toBe(hasRow);
});

const write = (channelId: string, draft: string): Action => ({type: 'POST_DRAFT_CHANGED', channelId, draft});

// Each case compares just the fields it names. A draft of one space is trimmed to nothing and
// doesn't count. The draft `Hi` isn't flagged while `plan` is the current channel. Under the
// threads screen `plan` is still current, but not active.
test.each<[string, Partial<ChannelRow>, string, Action[]]>([
    ['is named after the other user', {displayName: 'ann', teammateId: 'ann', isMyself: false}, 'ann', []],
    ["is the user's own", {displayName: 'me', isMyself: true}, 'me', []],
    ['is muted, with mentions', {isMuted: true, mentions: 2}, 'quiet', []],
    ['is shared', {isShared: true}, 'shared', []],
    ['has a draft', {hasDraft: true}, 'plan', [write('plan', 'Hi')]],
    ['has only a blank draft', {hasDraft: false}, 'plan', [write('plan', ' ')]],
    [
        'has a draft that the channel screen shows',
        {hasDraft: false, isActive: true},
        'plan',
        [write('plan', 'Hi'), read('plan')],
    ],
    [
        'is covered by the threads screen',
        {isActive: false},
        'plan',
        [read('plan'), {type: 'VIEWING_GLOBAL_THREADS_SCREEN'}],
    ],
])('a row shows that its channel %s', (_, expected, channelId, actions) => {
    expect(getChannelRow(run(state, ...actions), channelId)).toMatchObject(expected);
});

test('tells people with the same name apart by their usernames', () => {
    const profile = (name: string, first_name: string) => ({...user(name), first_name});
    const data = [profile('ann', 'Ann'), profile('stranger', 'Ann'), profile('me', 'Bob'), profile('bob', 'Bob')];
    const named = run(
        state,
        {type: 'CLIENT_CONFIG_RECEIVED', data: {TeammateNameDisplay: 'full_name'}},
        {type: 'RECEIVED_PROFILES_LIST', data},
    );
    // The user shares the name Bob with `bob`, but gets no username here, because `bob` has no
    // direct channel and so no row to be confused with.
    expect(['ann', 'stranger', 'me'].map(id => getChannelRow(named, id)?.username)).toEqual(['ann', 'stranger', '']);
    // Only a search lists people without a direct channel.
    const bob: ListedChannel = {id: 'bob', type: 'D', name: 'me__bob', display_name: 'Bob', delete_at: 0};
    // `bob` isn't stored as a channel, so the row is built from the third argument and the loaded
    // profile.
    expect(getChannelRow(named, 'bob', bob)).toMatchObject({username: 'bob', hasNamesake: true});
});

test('tells groups apart whose long names begin with the same people', () => {
    // The first three groups begin with the same two people and need telling apart. `other` shares
    // just the first one and gets an empty string.
    const groups = {
        cleo: 'annabella, bartholomew, cleo',
        dora: 'annabella, bartholomew, cleo, dora',
        eli: 'annabella, bartholomew, eli',
        other: 'annabella, dora',
    };
    // Two nicknames contain a comma themselves, so a list of shown names can't be split at commas
    // to get the people.
    const profile = (name: string, nickname = name) => ({...user(name), nickname});
    const named = signedIn(
        Object.entries(groups).map(([id, display_name]) => channel(id, 'G', {name: id, display_name, team_id: ''})),
        Object.keys(groups).map(id => member(id)),
        {type: 'CLIENT_CONFIG_RECEIVED', data: {TeammateNameDisplay: 'nickname_full_name'}},
        {
            type: 'RECEIVED_PROFILES_LIST',
            data: [
                ...['annabella', 'bartholomew', 'eli'].map(name => profile(name)),
                profile('cleo', 'Marsh, Cleo'),
                profile('dora', 'Marsh, Dora'),
            ],
        },
    );
    const shown = Object.keys(groups).map(id => getChannelRow(named, id)?.distinctMembers);
    // The group `dora` has everyone in `cleo` and one more. Dora is therefore named first, as Cleo
    // alone would not tell the two groups apart.
    expect(shown).toEqual(['Marsh, Cleo', 'Marsh, Dora, Marsh, Cleo', 'eli', '']);
});

test('shows archived channels and deactivated users in search results', () => {
    const person: ListedChannel = {
        id: 'gone',
        type: 'D',
        name: 'me__gone',
        display_name: 'gone',
        delete_at: 5,
        fake: true,
    };
    // Without the third argument, neither `gone` nor `old` has a row in this state.
    expect(getChannelRow(state, 'gone', person)).toMatchObject({displayName: 'gone', isArchived: true});
    expect(getChannelRow(state, 'old', channel('old', 'O', {delete_at: 5}))).toMatchObject({isArchived: true});
});
