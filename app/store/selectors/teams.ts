import {Permissions} from '@/model/roles/permissions';
import {Preferences} from '@/model/settings/preferences';
import {sortTeamsByUserPreference, sortTeamsWithLocale} from '@/model/teams/teams';
import type {TeamMemberRecord, TeamRecord, TeamStatsRecord} from '@/model/teams/types';
import {createIdsSelector, createSelector} from '@/store/selectors/memoize/create';
import {get, isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import {haveISystemPermission} from '@/store/selectors/users/roles';
import type {GlobalState} from '@/store/state';
import {getConfig, getCurrentUrl} from './config';
import {getCurrentTeamId} from './current';

type ById<T> = Record<string, T>;

export const getTeams = (state: GlobalState): ById<TeamRecord> => state.entities.teams.teams;
export const getTeam = (state: GlobalState, teamId: string): TeamRecord | undefined => getTeams(state)[teamId];
export const getTeamMemberships = (state: GlobalState): ById<TeamMemberRecord> => state.entities.teams.myMembers;
export const getMembersInTeams = (state: GlobalState): ById<ById<TeamMemberRecord>> =>
    state.entities.teams.membersInTeam;
export const getTeamStats = (state: GlobalState): ById<TeamStatsRecord> => state.entities.teams.stats;

/** Null when no members of the team are known at all. */
export function getTeamMember(state: GlobalState, teamId: string, userId: string): TeamMemberRecord | null | undefined {
    const members = getMembersInTeams(state)[teamId];
    return members ? members[userId] : null;
}

export const getTeamsList = createSelector([getTeams], (teams): TeamRecord[] => Object.values(teams));

export const getTeamByName = (state: GlobalState, name: string): TeamRecord | undefined =>
    getTeamsList(state).find(team => team.name === name);

export const getCurrentTeam = (state: GlobalState): TeamRecord | undefined => getTeam(state, getCurrentTeamId(state));

export function getCurrentTeamUrl(state: GlobalState): string {
    const url = getCurrentUrl(state) || getConfig(state).SiteURL || '';
    const team = getCurrentTeam(state);
    return team ? `${url}/${team.name}` : url;
}

export const getMyTeams = createIdsSelector([getTeams, getTeamMemberships], (teams, memberships): TeamRecord[] =>
    Object.values(teams).filter(team => team.id in memberships && !team.delete_at),
);

export const getMyTeamsCount = (state: GlobalState): number => getMyTeams(state).length;

export const getMySortedTeamIds = createIdsSelector(
    [
        getMyTeams,
        (_state: GlobalState, locale?: string) => locale,
        (state: GlobalState) => get(state, Preferences.TEAMS_ORDER, ''),
    ],
    (teams, locale, order): string[] => sortTeamsByUserPreference(teams, locale, order).map(team => team.id),
);

/** The teams that the user is not in, as far as the two permissions reach: for open teams and for all others. */
function otherTeams(openTeams: string, closedTeams: string) {
    const getAll = createIdsSelector(
        [
            getTeams,
            getTeamMemberships,
            (state: GlobalState) => haveISystemPermission(state, {permission: openTeams}),
            (state: GlobalState) => haveISystemPermission(state, {permission: closedTeams}),
        ],
        (teams, memberships, open, closed): TeamRecord[] =>
            Object.values(teams).filter(
                team => !team.delete_at && !(team.id in memberships) && (team.allow_open_invite ? open : closed),
            ),
    );
    return {
        getAll,
        getIds: createIdsSelector([getAll], (teams): string[] => teams.map(team => team.id)),
        getSorted: createSelector(
            [getAll, (_state: GlobalState, locale?: string) => locale],
            (teams, locale): TeamRecord[] => teams.toSorted(sortTeamsWithLocale(locale)),
        ),
    };
}

export const {
    getIds: getListableTeamIds,
    getAll: getListableTeams,
    getSorted: getSortedListableTeams,
} = otherTeams(Permissions.LIST_PUBLIC_TEAMS, Permissions.LIST_PRIVATE_TEAMS);

export const {
    getIds: getJoinableTeamIds,
    getAll: getJoinableTeams,
    getSorted: getSortedJoinableTeams,
} = otherTeams(Permissions.JOIN_PUBLIC_TEAMS, Permissions.JOIN_PRIVATE_TEAMS);

/** How many mentions are unread in the teams; -1 for unread messages without a mention. */
function badge(members: TeamMemberRecord[], collapsedThreads: boolean): number {
    const sum = (field: 'mention_count' | 'msg_count') =>
        members.reduce(
            (count, member) => count + (member[collapsedThreads ? (`${field}_root` as const) : field] ?? 0),
            0,
        );
    return sum('mention_count') || (sum('msg_count') ? -1 : 0);
}

export const makeGetBadgeCountForTeamId =
    () =>
    (state: GlobalState, teamId: string): number => {
        const member = getTeamMemberships(state)[teamId];
        return member ? badge([member], isCollapsedThreadsEnabled(state)) : 0;
    };

export const getChannelDrawerBadgeCount = createSelector(
    [getTeamMemberships, getCurrentTeamId, isCollapsedThreadsEnabled],
    (memberships, currentTeamId, collapsedThreads) =>
        badge(
            Object.values(memberships).filter(member => member.team_id !== currentTeamId),
            collapsedThreads,
        ),
);
