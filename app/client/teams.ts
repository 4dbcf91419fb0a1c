/*
 * Wraps the server's team endpoints: reading, changing and deleting teams, and managing who
 * belongs to them. A method picks a shape, a path and a body or query, and the client sends the
 * request and checks the answer with the shape. Where `track` comes first, it reports the action
 * and returns an object on which the request is then made. `getTeamIconUrl` only builds a string
 * and sends nothing.
 */
import type {TeamRecord, TeamStatsRecord} from '@/model/teams/types';
import {PER_PAGE_DEFAULT} from './constants';
import type {ClientCore} from './core';
import {path} from './path';
import {buildQueryString} from './query';
import {noData, teamMemberShape, teamShape, teamUnreadShape} from './response_shapes';
import {list, record, type Shape} from './shape';

/**
 * The answer of `getTeams` when the total was requested.
 */
export interface TeamPage {
    teams: TeamRecord[];
    total_count: number;
}

/** The changed fields of a team, and the team's id. */
export type TeamPatch = Partial<TeamRecord> & Pick<TeamRecord, 'id'>;

/**
 * Operations for teams and their members, and for the user's unread counts in teams. `joinTeam` joins by an invitation,
 * `addToTeam` by the team's id.
 */
export const TeamsMixin = (api: ClientCore) => ({
    // `Total` ties the result type to the third argument: `getTeams(0, 60, true)` gives a
    // `TeamPage`, and `getTeams()` a plain list. With a `boolean` not known in advance, the result
    // is a union of both.
    getTeams: <Total extends boolean = false>(
        page = 0,
        per_page = PER_PAGE_DEFAULT,
        include_total_count = false as Total,
    ) => {
        // The choice must match the flag sent below, because the list shape throws for a record
        // and the record shape for a list. Only `teams` is checked, and `total_count` passes
        // through as it came.
        const shape = include_total_count ? record<TeamPage>({teams: list(teamShape)}) : list(teamShape);
        return api.get(shape as Shape<Total extends true ? TeamPage : TeamRecord[]>, path`/teams`, {
            page,
            per_page,
            include_total_count,
        });
    },
    getTeam: (teamId: string) => api.get(teamShape, path`/teams/${teamId}`),
    getTeamByName: (name: string) => api.track('api_teams_get_team_by_name').get(teamShape, path`/teams/name/${name}`),
    getTeamsForUser: (userId: string) => api.get(list(teamShape), path`/users/${userId}/teams`),
    getTeamStats: (teamId: string) => api.get(record<TeamStatsRecord>(), path`/teams/${teamId}/stats`),
    getMyTeams: () => api.get(list(teamShape), path`/users/me/teams`),
    getMyTeamMembers: () => api.get(list(teamMemberShape), path`/users/me/teams/members`),
    getMyTeamUnreads: () => api.get(list(teamUnreadShape), path`/users/me/teams/unread`),

    createTeam: (team: Partial<TeamRecord>) => api.track('api_teams_create').post(teamShape, path`/teams`, team),
    // Sends a whole `TeamRecord`, whereas `patchTeam` needs only the id and the changed fields.
    updateTeam: (team: TeamRecord) =>
        api.track('api_teams_update_name', {team_id: team.id}).put(teamShape, path`/teams/${team.id}`, team),
    patchTeam: (patch: TeamPatch) =>
        api.track('api_teams_patch_name', {team_id: patch.id}).put(teamShape, path`/teams/${patch.id}/patch`, patch),
    deleteTeam: (teamId: string) => api.track('api_teams_delete').delete(noData, path`/teams/${teamId}`),

    getTeamMembers: (teamId: string, page = 0, per_page = PER_PAGE_DEFAULT) =>
        api.get(list(teamMemberShape), path`/teams/${teamId}/members`, {page, per_page}),
    getTeamMember: (teamId: string, userId: string) =>
        api.get(teamMemberShape, path`/teams/${teamId}/members/${userId}`),
    // The team's id is sent twice, in the path and in the body.
    addToTeam: (team_id: string, user_id: string) =>
        api.track('api_teams_invite_members', {team_id}).post(teamMemberShape, path`/teams/${team_id}/members`, {
            user_id,
            team_id,
        }),
    // There is no body. The `undefined` holds its place so that `invite_id` lands in the argument
    // after it.
    joinTeam: (invite_id: string) => api.post(teamMemberShape, path`/teams/members/invite`, undefined, {invite_id}),
    removeFromTeam: (team_id: string, userId: string) =>
        api.track('api_teams_remove_members', {team_id}).delete(noData, path`/teams/${team_id}/members/${userId}`),

    /** The time of the last change is part of the URL, so that browsers load a changed icon. */
    getTeamIconUrl: (teamId: string, lastIconUpdate?: number) =>
        api.getBaseRoute() + path`/teams/${teamId}/image` + buildQueryString({_: lastIconUpdate || undefined}),
});
