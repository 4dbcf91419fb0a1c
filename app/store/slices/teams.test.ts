import {describe, expect, it} from 'vitest';
import type {TeamMemberRecord, TeamRecord} from '@/model/teams/types';
import type {TeamsState} from '@/store/state';
import type {Action} from '../actions';
import type {UnreadPostData} from './channels';
import {teams} from './teams';

const stateAfter = (...actions: Action[]) => actions.reduce<TeamsState | undefined>(teams, undefined) as TeamsState;

const member = (team_id: string, fields: Partial<TeamMemberRecord> = {}): TeamMemberRecord => ({
    team_id,
    user_id: 'me',
    roles: 'team_user',
    delete_at: 0,
    ...fields,
});

const joined: Action = {type: 'RECEIVED_MY_TEAM_MEMBERS', data: [member('t'), member('u')]};
const unreads: Action = {
    type: 'RECEIVED_MY_TEAM_UNREADS',
    data: [{team_id: 't', msg_count: 5, msg_count_root: 3, mention_count: 2, mention_count_root: -1}],
};
describe("a team's unread counts", () => {
    const counts = ({myMembers: {t}}: TeamsState) => [
        t?.msg_count,
        t?.msg_count_root,
        t?.mention_count,
        t?.mention_count_root,
    ];

    it.each<[string, Action, number[]]>([
        [
            'grow and shrink, but never below zero',
            {type: 'TEAM_UNREADS_CHANGED', data: {team_id: 't', msg_count: 2, msg_count_root: -4, mention_count: -1}},
            [7, 0, 1, 0],
        ],
        [
            'change by the difference when a post is marked as unread',
            {
                type: 'POST_UNREAD_SUCCESS',
                data: {
                    teamId: 't',
                    mentionCount: 9,
                    deltaMsgs: 4,
                    deltaMsgsRoot: 2,
                    deltaMentions: 1,
                    deltaMentionsRoot: -5,
                } as UnreadPostData,
            },
            [9, 5, 3, 0],
        ],
        [
            'stay after a change of roles',
            {type: 'RECEIVED_MY_TEAM_MEMBER', data: member('t', {roles: 'team_admin'})},
            [5, 3, 2, 0],
        ],
        ['stay after a new list of memberships', {type: 'RECEIVED_MY_TEAM_MEMBERS', data: [member('t')]}, [5, 3, 2, 0]],
        [
            'are reset by a login',
            {type: 'LOGIN', data: {url: '', teamMembers: [member('t')], teamUnreads: []}},
            [0, 0, 0, 0],
        ],
    ])('%s', (_, action, expected) => {
        expect(counts(stateAfter(joined, unreads, action))).toEqual(expected);
    });
});

it.each<[string, Action]>([
    ['was deleted', {type: 'RECEIVED_TEAMS_LIST', data: [{id: 'u', delete_at: 5} as TeamRecord]}],
    ['is no longer listed', {type: 'RECEIVED_MY_TEAM_MEMBERS', data: [member('t')]}],
    ['was left', {type: 'RECEIVED_MY_TEAM_MEMBERS', data: [member('t'), member('u', {delete_at: 5})]}],
])('drops the membership of a team that %s', (_, action) => {
    expect(Object.keys(stateAfter(joined, action).myMembers)).toEqual(['t']);
});
