import {Preferences} from '@/model/settings/preferences';
import {sortTeamsByUserPreference} from '@/model/teams/teams';
import type {TeamMemberRecord, TeamRecord, UnreadFields} from '@/model/teams/types';
import {createIdsSelector, createSelector} from '@/store/selectors/create_selector';
import {get, isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import {countUnreadInTeam} from '@/store/slices/teams/team_unread_counts';
import type {GlobalState} from '@/store/state';
import type {ById} from '@/utils/records';
import {getConfig, getCurrentUrl} from './config';
import {getCurrentTeamId} from './current';

export const getTeams = (state: GlobalState): ById<TeamRecord> => state.entities.teams.teams;
export const getTeam = (state: GlobalState, teamId: string): TeamRecord | undefined => getTeams(state)[teamId];
/** The signed-in user's memberships by team id. */
export const getTeamMemberships = (state: GlobalState): ById<TeamMemberRecord> => state.entities.teams.myMembers;

export const getTeamsList = createSelector([getTeams], (teams): TeamRecord[] => Object.values(teams));

export const getTeamByName = (state: GlobalState, name: string): TeamRecord | undefined =>
    getTeamsList(state).find(team => team.name === name);

export const getCurrentTeam = (state: GlobalState): TeamRecord | undefined => getTeam(state, getCurrentTeamId(state));

/** The URL of a team, or that of the server if the team is not stored. */
export function getTeamUrl(state: GlobalState, teamId: string): string {
    const url = getCurrentUrl(state) || getConfig(state).SiteURL || '';
    const team = getTeam(state, teamId);
    return team ? `${url}/${team.name}` : url;
}

/** The teams that the user is in, without archived ones. */
export const getMyTeams = createIdsSelector([getTeams, getTeamMemberships], (teams, memberships): TeamRecord[] =>
    Object.values(teams).filter(team => team.id in memberships && !team.delete_at),
);

export const getMyTeamsCount = (state: GlobalState): number => getMyTeams(state).length;

/** The ids of the user's teams in the order that the user has chosen. The others follow, sorted by name. */
export const getMySortedTeamIds = createIdsSelector(
    [
        getMyTeams,
        (_state: GlobalState, locale?: string) => locale,
        (state: GlobalState) => get(state, Preferences.TEAMS_ORDER, ''),
    ],
    (teams, locale, order): string[] => sortTeamsByUserPreference(teams, locale, order).map(team => team.id),
);

/** The unread counts of one of the user's teams. */
export const getTeamUnread = (state: GlobalState, teamId: string): Partial<UnreadFields> | undefined =>
    teamId === getCurrentTeamId(state)
        ? countUnreadInTeam(state.entities.channels, teamId)
        : getTeamMemberships(state)[teamId];

function getBadge(teams: Array<Partial<UnreadFields>>, collapsedThreads: boolean): number {
    const sum = (field: 'mention_count' | 'msg_count') =>
        teams.reduce((count, team) => count + (team[collapsedThreads ? (`${field}_root` as const) : field] ?? 0), 0);
    return sum('mention_count') || (sum('msg_count') ? -1 : 0);
}

/**
 * Creates a selector for the badge of a team: the number of unread mentions, or -1 if there are only other messages.
 */
export const makeGetBadgeCountForTeamId =
    () =>
    (state: GlobalState, teamId: string): number => {
        const unread = getTeamUnread(state, teamId);
        return unread ? getBadge([unread], isCollapsedThreadsEnabled(state)) : 0;
    };

/** The badge for all teams except the current one, with the same meaning as that of a single team. */
export const getChannelDrawerBadgeCount = createSelector(
    [getTeamMemberships, getCurrentTeamId, isCollapsedThreadsEnabled],
    (memberships, currentTeamId, collapsedThreads) =>
        getBadge(
            Object.values(memberships).filter(member => member.team_id !== currentTeamId),
            collapsedThreads,
        ),
);
