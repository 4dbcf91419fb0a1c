/*
 * Reads teams' memberships and statistics from the store. Most selectors look up one record by id,
 * either a given id or that of the current team, and a few derive a value from such a record, such
 * as the user's admin rights or the team's path. Memberships come from two sources:
 * `getMembersInTeams` covers all loaded users and needs a team id and a user id, while
 * `getTeamMemberships` needs only a team id.
 */
import type {TeamMemberRecord, TeamStatsRecord} from '@/model/teams/types';
import {isTeamAdmin} from '@/model/users/users';
import {getCurrentTeamId} from '@/store/selectors/current';
import {getCurrentTeam, getTeamMemberships, getTeamUrl} from '@/store/selectors/teams';
import type {GlobalState} from '@/store/state';
import type {ById} from '@/utils/records';

/** The loaded memberships of all users, by team id and user id. */
export const getMembersInTeams = (state: GlobalState): ById<ById<TeamMemberRecord>> =>
    state.entities.teams.membersInTeam;

/** Null when no member of the team is loaded. */
export function getTeamMember(state: GlobalState, teamId: string, userId: string): TeamMemberRecord | null | undefined {
    const members = getMembersInTeams(state)[teamId];
    // Undefined, unlike null, means that the team has loaded members but this user is not among
    // them.
    return members ? members[userId] : null;
}

/**
 * One shared object, so that a missing membership gives the same reference on each call and
 * doesn't look like a change to code that compares by identity.
 */
const NO_MEMBERSHIP: Partial<TeamMemberRecord> = {};

export const getMyTeamMember = (state: GlobalState, teamId: string): Partial<TeamMemberRecord> =>
    getTeamMemberships(state)[teamId] ?? NO_MEMBERSHIP;

/** The loaded members by user id. Most teams have more. */
export const getMembersInCurrentTeam = (state: GlobalState): ById<TeamMemberRecord> | undefined =>
    getMembersInTeams(state)[getCurrentTeamId(state)];

export const getTeamStats = (state: GlobalState): ById<TeamStatsRecord> => state.entities.teams.stats;

export const getCurrentTeamStats = (state: GlobalState): TeamStatsRecord | undefined =>
    getTeamStats(state)[getCurrentTeamId(state)];

export const getCurrentTeamMembership = (state: GlobalState): TeamMemberRecord | undefined =>
    getTeamMemberships(state)[getCurrentTeamId(state)];

export const isCurrentUserCurrentTeamAdmin = (state: GlobalState): boolean =>
    isTeamAdmin(getCurrentTeamMembership(state)?.roles ?? '');

export const getCurrentTeamUrl = (state: GlobalState): string => getTeamUrl(state, getCurrentTeamId(state));

/**
 * Without a current team, only "/" is left.
 */
export const getCurrentRelativeTeamUrl = (state: GlobalState): string => `/${getCurrentTeam(state)?.name ?? ''}`;
