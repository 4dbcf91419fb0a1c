/*
 * Checks which groups can be mentioned under each constraint, the mention keys built from them and
 * the search by term. One state factory switches the constraints of the team and the channel,
 * while the linked groups and the user's own groups stay fixed. The key tests run through the same
 * group selectors, so they depend on those rules too.
 */
import {describe, expect, it} from 'vitest';
import type {ChannelRecord} from '@/model/channels/types';
import type {GroupRecord} from '@/model/groups';
import {makeGetMentionKeysForPost} from '@/store/selectors/users/mention_keys';
import type {GlobalState} from '@/store/state';
import {immutableMap} from '@/utils/immutable_map';
import {filterGroupsMatchingTerm, getAssociatedGroupsForReference} from './groups';

const group = (name: string, fields: Partial<GroupRecord> = {}): GroupRecord => ({
    id: name,
    name,
    display_name: name,
    allow_reference: true,
    delete_at: 0,
    ...fields,
});

/**
 * c, b, a are stored in reverse, so a sorted result proves the sorting. The other three can't be
 * mentioned: a missing delete_at doesn't count as 0.
 */
const all = [
    group('c'),
    group('b'),
    group('a'),
    group('undated', {delete_at: undefined}),
    group('gone', {delete_at: 5}),
    group('silent', {allow_reference: false}),
];
const byId = Object.fromEntries(all.map(item => [item.id, item]));

const state = (ofTeam = false, ofChannel = false) =>
    ({
        entities: {
            groups: {groups: byId, myGroups: {a: byId.a, c: byId.c, silent: byId.silent}},
            teams: {
                teams: {t: {group_constrained: ofTeam}},
                groupsAssociatedToTeam: {t: {ids: ['a', 'c', 'gone']}},
            },
            channels: {
                channels: {ch: {group_constrained: ofChannel}},
                groupsAssociatedToChannel: {ch: {ids: ['b', 'a', 'silent']}},
            },
            users: {
                currentUserId: 'me',
                profiles: immutableMap({me: {id: 'me', username: 'ann', notify_props: {channel: 'true'}}}),
            },
        },
    }) as unknown as GlobalState;

it.each([
    ['none', false, false, 'abc'],
    ['the team', true, false, 'ac'],
    ['the channel', false, true, 'ab'],
    ['both', true, true, 'abc'],
])('selects the groups that can be mentioned when the constraint is on %s', (_, ofTeam, ofChannel, names) => {
    // With both constraints the links are joined: b and a from the channel, c from the team.
    // "gone" and "silent" are linked but drop out.
    const groups = getAssociatedGroupsForReference(state(ofTeam, ofChannel), 't', 'ch');
    expect(groups.map(({name}) => name).join('')).toBe(names);
});

describe('the mention keys of a post', () => {
    const channel = {id: 'ch', team_id: 't'};
    const keys = (...args: [Partial<ChannelRecord>, boolean?, boolean?]) =>
        makeGetMentionKeysForPost()(state(false, true), ...args).map(({key}) => key);

    it("include the user's groups that can be mentioned in the channel", () => {
        expect(keys(channel)).toEqual(['@channel', '@all', '@here', '@ann', '@a']);
        // Without a channel id the channel's constraint can't apply, so c is included.
        expect(keys({})).toEqual(['@channel', '@all', '@here', '@ann', '@a', '@c']);
        expect(keys(channel, true, true)).toEqual(['@ann']);
    });

    it('keep their identity for each post, also when posts of other channels are selected between', () => {
        const [one, other] = [makeGetMentionKeysForPost(), makeGetMentionKeysForPost()];
        const now = state();
        const first = one(now, channel);
        other(now, {id: 'elsewhere', team_id: 't'});
        // The copy is a new state object with the same contents, and the call in between gave the
        // shared group selectors another channel. The first array must still come back.
        expect(one({...now}, channel)).toBe(first);
    });
});

it('finds groups by any part of the name and by the start of the display name', () => {
    const groups = [
        group('dev-team.ops'),
        group('x', {display_name: 'Ops room'}),
        group('devs', {display_name: 'Dev Ops'}),
    ];
    // "dev-team.ops" matches by its last part, "x" by its display name. "Dev Ops" has the term
    // only in the middle, which isn't enough.
    expect(filterGroupsMatchingTerm(groups, '@OPS')).toEqual(groups.slice(0, 2));
    expect(filterGroupsMatchingTerm(groups, '@')).toBe(groups);
});
