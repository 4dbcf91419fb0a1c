/*
 * Tests how channels are named, linked to and sorted into lists. The tests start from one shared
 * state, and those that need more data pass it with further actions to `run`, which gives them a
 * state of their own.
 */
import {expect, it} from 'vitest';
import type {TeamRecord} from '@/model/teams/types';
import {channel, member, run, signedIn, user} from '../../../../test/support/channels';
import {getChannelsNameMapInTeam, getChannelsWithUnreadSection} from './channel_lists';
import {getChannel, getChannelNameWithTeam, getPostUrl} from './channels';

/**
 * Only the profile of "ann" is loaded. "bob" is missing on purpose: the group channel then has an
 * unknown member, and a later test can add him.
 */
const state = signedIn(
    [
        channel('z'),
        channel('b'),
        channel('dm', 'D', {name: 'ann__me', display_name: ''}),
        channel('group', 'G', {display_name: 'ann, bob, me'}),
        channel('old', 'P', {delete_at: 5}),
        channel('muted', 'P'),
    ],
    [
        ...['z', 'b', 'dm', 'group', 'old'].map(id => member(id)),
        member('muted', 1, 1, {notify_props: {mark_unread: 'mention'}}),
    ],
    {type: 'RECEIVED_PROFILES_LIST', data: [user('ann')]},
);

it('names a direct channel after the teammate, and returns the same record until the teammate changes', () => {
    const dm = getChannel(state, 'dm');
    expect(dm).toMatchObject({display_name: 'ann', teammate_id: 'ann', status: 'offline'});

    // `toBe` compares identity. A status change of somebody outside the channel must not produce a
    // new record, while one of "ann" must show up in it.
    const elsewhere = run(state, {type: 'RECEIVED_STATUS', data: {user_id: 'bob', status: 'away'}});
    expect(getChannel(elsewhere, 'dm')).toBe(dm);
    const away = run(state, {type: 'RECEIVED_STATUS', data: {user_id: 'ann', status: 'away'}});
    expect(getChannel(away, 'dm')).toMatchObject({status: 'away'});
});

it('names a group channel by its stored usernames until all members are loaded', () => {
    expect(getChannel(state, 'group')?.display_name).toBe('ann, bob, me');
    // The id "b1" differs from the username, so the stored name can only be matched by username.
    // Once both others are known, the user's own name "me" is dropped.
    const known = run(state, {type: 'RECEIVED_PROFILE', data: {...user('b1'), username: 'bob'}});
    expect(getChannel(known, 'group')?.display_name).toBe('ann, bob');
});

it('adds the team to the name of a channel while another team is open', () => {
    const teams = ['t', 'u'].map(id => ({id, display_name: `Team ${id}`}) as TeamRecord);
    const known = run(state, {type: 'RECEIVED_TEAMS_LIST', data: teams});
    expect(getChannelNameWithTeam(known, 'z')).toBe('z');
    const elsewhere = run(known, {type: 'SELECT_TEAM', data: 'u'});
    // "z" belongs to team "t", so it gets a suffix once "u" is open. A direct channel counts as
    // part of whichever team is open and never gets one.
    expect(getChannelNameWithTeam(elsewhere, 'z')).toBe('z (Team t)');
    expect(getChannelNameWithTeam(elsewhere, 'dm')).toBe('ann');
});

it('links to a post in the team of its channel, and to a direct message without a team', () => {
    const teams = ['t', 'u'].map(id => ({id, name: `team-${id}`}) as TeamRecord);
    const elsewhere = run(state, {type: 'RECEIVED_TEAMS_LIST', data: teams}, {type: 'SELECT_TEAM', data: 'u'});
    // Team "u" is open, yet the link to the post in "z" must name team "t". The direct channel has
    // no team, so its link uses the generic redirect name.
    const links = ['z', 'dm'].map(channel_id => getPostUrl(elsewhere, {id: 'post', channel_id}));
    expect(links).toEqual(['/team-t/pl/post', '/_redirect/pl/post']);
});

it('finds no channel named like an inherited property', () => {
    expect(getChannelsNameMapInTeam(state, 't').constructor).toBeUndefined();
});

it('lists placeholders for missing direct channels, and no archived channels', () => {
    // Both conversations are set to be shown, but only "ann" has a stored channel. The one with
    // "bob" is a placeholder without an id, which is why the lists below fall back to
    // `teammate_id`.
    const shown = run(state, {
        type: 'RECEIVED_PREFERENCES',
        data: ['ann', 'bob'].map(name => ({user_id: 'me', category: 'direct_channel_show', name, value: 'true'})),
    });
    const lists = Object.entries(getChannelsWithUnreadSection(shown)).map(([name, channels]) => [
        name,
        channels.map(({id, teammate_id}) => id || teammate_id),
    ]);
    // "old" appears nowhere because it is archived. "muted" is listed as unread only, not among
    // the private channels as well.
    expect(Object.fromEntries(lists)).toEqual({
        unreadChannels: ['muted'],
        favoriteChannels: [],
        publicChannels: ['b', 'z'],
        privateChannels: [],
        directAndGroupChannels: ['bob', 'dm'],
    });
});
