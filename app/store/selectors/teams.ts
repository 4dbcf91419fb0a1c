import {Permissions} from '@/model/roles/permissions';
import {Preferences} from '@/model/settings/preferences';
import {sortTeamsByUserPreference, sortTeamsWithLocale} from '@/model/teams/teams';
import type {TeamMemberRecord, TeamRecord, UnreadFields} from '@/model/teams/types';
import {createIdsSelector, createSelector} from '@/store/selectors/memoize/create';
import {get, isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import {haveISystemPermission} from '@/store/selectors/users/roles';
import {unreadInTeam} from '@/store/slices/teams/channel_unreads';
import type {GlobalState} from '@/store/state';
import type {ById} from '@/utils/records';
import {getConfig, getCurrentUrl} from './config';
import {getCurrentTeamId} from './current';

export const getTeams = (state: GlobalState): ById<TeamRecord> => state.entities.teams.teams;
export const getTeam = (state: GlobalState, teamId: string): TeamRecord | undefined => getTeams(state)[teamId];
export const getTeamMemberships = (state: GlobalState): ById<TeamMemberRecord> => state.entities.teams.myMembers;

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
const getJoinableTeams = createIdsSelector(
    [
        getTeams,
        getTeamMemberships,
        (state: GlobalState) => haveISystemPermission(state, {permission: Permissions.JOIN_PUBLIC_TEAMS}),
        (state: GlobalState) => haveISystemPermission(state, {permission: Permissions.JOIN_PRIVATE_TEAMS}),
    ],
    (teams, memberships, joinsOpen, joinsOthers): TeamRecord[] =>
        Object.values(teams).filter(
            team => !team.delete_at && !(team.id in memberships) && (team.allow_open_invite ? joinsOpen : joinsOthers),
        ),
);

export const getJoinableTeamIds = createIdsSelector([getJoinableTeams], (teams): string[] =>
    teams.map(team => team.id),
);

export const getSortedJoinableTeams = createSelector(
    [getJoinableTeams, (_state: GlobalState, locale?: string) => locale],
    (teams, locale): TeamRecord[] => teams.toSorted(sortTeamsWithLocale(locale)),
);

/** What is unread in a team of the user's. */
export const getTeamUnread = (state: GlobalState, teamId: string): Partial<UnreadFields> | undefined =>
    teamId === getCurrentTeamId(state)
        ? unreadInTeam(state.entities.channels, teamId)
        : getTeamMemberships(state)[teamId];

/** How many mentions are unread in the teams; -1 for unread messages without a mention. */
function badge(teams: Array<Partial<UnreadFields>>, collapsedThreads: boolean): number {
    const sum = (field: 'mention_count' | 'msg_count') =>
        teams.reduce((count, team) => count + (team[collapsedThreads ? (`${field}_root` as const) : field] ?? 0), 0);
    return sum('mention_count') || (sum('msg_count') ? -1 : 0);
}

export const makeGetBadgeCountForTeamId =
    () =>
    (state: GlobalState, teamId: string): number => {
        const unread = getTeamUnread(state, teamId);
        return unread ? badge([unread], isCollapsedThreadsEnabled(state)) : 0;
    };

export const getChannelDrawerBadgeCount = createSelector(
    [getTeamMemberships, getCurrentTeamId, isCollapsedThreadsEnabled],
    (memberships, currentTeamId, collapsedThreads) =>
        badge(
            Object.values(memberships).filter(member => member.team_id !== currentTeamId),
            collapsedThreads,
        ),
);
