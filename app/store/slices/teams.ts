import type {GroupAssociation} from '@/model/channels/types';
import type {TeamMemberRecord, TeamRecord, TeamStatsRecord, TeamUnreadRecord, UnreadFields} from '@/model/teams/types';
import type {TeamsState} from '@/store/state';
import type {ById} from '@/utils/records';
import {byId, drop, put, putAll} from '@/utils/records';
import {combineReducers, slice} from '../slice';
import {addAssociatedGroups, removeAssociatedGroups, setAssociatedGroups} from './group_associations';
import {myTeamMembers} from './teams/my_team_members';

export interface TeamTypes {
    /** Adds to a team's unread counts; negative numbers lower them. */
    TEAM_UNREADS_CHANGED: {data: {team_id: string} & Partial<UnreadFields>};
    SELECT_TEAM: {data: string};
    UPDATED_TEAM: {data: TeamRecord};
    PATCHED_TEAM: {data: TeamRecord};
    RECEIVED_TEAM: {data: TeamRecord};
    RECEIVED_TEAMS_LIST: {data: TeamRecord[]};
    /** All memberships of the user. Removes stored ones that are missing. */
    RECEIVED_MY_TEAM_MEMBERS: {data: TeamMemberRecord[]};
    RECEIVED_MY_TEAM_MEMBER: {data: TeamMemberRecord};
    RECEIVED_MEMBER_IN_TEAM: {data: TeamMemberRecord};
    REMOVE_MEMBER_FROM_TEAM: {data: {team_id: string; user_id: string}};
    RECEIVED_TEAM_STATS: {data: TeamStatsRecord};
    RECEIVED_MY_TEAM_UNREADS: {data: TeamUnreadRecord[]};
    LEAVE_TEAM: {data?: TeamRecord};
    RECEIVED_TOTAL_TEAM_COUNT: {data: number};

    /* Unused: only app/unused dispatches these, if anything. */
    CREATED_TEAM: {data: TeamRecord};
    RECEIVED_TEAM_DELETED: {data: {id: string}};
    RECEIVED_TEAMS: {data: Record<string, TeamRecord>};
    RECEIVED_TEAM_MEMBERS: {data?: TeamMemberRecord[]};
    RECEIVED_MEMBERS_IN_TEAM: {data?: TeamMemberRecord[]};
}

type Members = ById<TeamMemberRecord>;

const storeTeam = (teams: ById<TeamRecord>, {data}: {data: TeamRecord}) => putAll(teams, [data], byId);
const dropTeam = <T>(map: ById<T>, {data}: {data: {id: string}}) => drop(map, data.id);

const storeMembers = (teams: ById<Members>, list: TeamMemberRecord[] = []): ById<Members> =>
    [...new Set(list.map(member => member.team_id))].reduce((next, teamId) => {
        const received = list.filter(member => member.team_id === teamId);
        return put(
            next,
            teamId,
            putAll(next[teamId] ?? {}, received, member => member.user_id),
        );
    }, teams);

export const teams = combineReducers<TeamsState>({
    currentTeamId: slice('', {SELECT_TEAM: (_, {data}) => data}),
    teams: slice<ById<TeamRecord>>(
        {},
        {
            RECEIVED_TEAMS: (stored, {data}) => putAll(stored, Object.values(data), byId),
            RECEIVED_TEAMS_LIST: (stored, {data}) => putAll(stored, data, byId),
            LOGIN: (stored, {data}) => putAll(stored, data.teams ?? [], byId),
            CREATED_TEAM: storeTeam,
            UPDATED_TEAM: storeTeam,
            PATCHED_TEAM: storeTeam,
            RECEIVED_TEAM: storeTeam,
            RECEIVED_TEAM_DELETED: dropTeam,
        },
    ),
    myMembers: myTeamMembers,
    membersInTeam: slice<ById<Members>>(
        {},
        {
            RECEIVED_MEMBER_IN_TEAM: (stored, {data}) => storeMembers(stored, [data]),
            RECEIVED_TEAM_MEMBERS: (stored, {data}) => storeMembers(stored, data),
            RECEIVED_MEMBERS_IN_TEAM: (stored, {data}) => storeMembers(stored, data),
            REMOVE_MEMBER_FROM_TEAM: (stored, {data: {team_id, user_id}}) => {
                const members = stored[team_id];
                return members ? put(stored, team_id, drop(members, user_id)) : stored;
            },
            RECEIVED_TEAM_DELETED: dropTeam,
        },
    ),
    stats: slice<ById<TeamStatsRecord>>(
        {},
        {
            RECEIVED_TEAM_STATS: (stats, {data}) => put(stats, data.team_id, data),
            RECEIVED_TEAM_DELETED: dropTeam,
        },
    ),
    groupsAssociatedToTeam: slice<ById<GroupAssociation>>(
        {},
        {
            RECEIVED_GROUPS_ASSOCIATED_TO_TEAM: (stored, {data: {teamID, groups, totalGroupCount}}) =>
                addAssociatedGroups(stored, teamID, groups, totalGroupCount),
            RECEIVED_ALL_GROUPS_ASSOCIATED_TO_TEAM: (stored, {data: {teamID, groups}}) =>
                setAssociatedGroups(stored, teamID, groups),
            RECEIVED_GROUPS_NOT_ASSOCIATED_TO_TEAM: (stored, {data: {teamID, groups}}) =>
                removeAssociatedGroups(stored, teamID, groups),
        },
    ),
    totalCount: slice(0, {RECEIVED_TOTAL_TEAM_COUNT: (_, {data}) => data}),
});
