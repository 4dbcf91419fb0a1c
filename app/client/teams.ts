import type {TeamMemberRecord, TeamRecord, TeamStatsRecord, TeamUnreadRecord} from '@/model/teams/types';
import {PER_PAGE_DEFAULT} from './constants';
import type {Acknowledgement, ClientCore} from './core';
import {path} from './path';
import {buildQueryString} from './query';

export interface TeamPage {
    teams: TeamRecord[];
    total_count: number;
}

/** A change of a team: its id, and what is to be different. */
export type TeamPatch = Partial<TeamRecord> & Pick<TeamRecord, 'id'>;

export const teams = (api: ClientCore) => ({
    getTeams: <Total extends boolean = false>(
        page = 0,
        per_page = PER_PAGE_DEFAULT,
        include_total_count = false as Total,
    ) => api.get<Total extends true ? TeamPage : TeamRecord[]>(path`/teams`, {page, per_page, include_total_count}),
    getTeam: (teamId: string) => api.get<TeamRecord>(path`/teams/${teamId}`),
    getTeamByName: (name: string) => api.track('api_teams_get_team_by_name').get<TeamRecord>(path`/teams/name/${name}`),
    getTeamsForUser: (userId: string) => api.get<TeamRecord[]>(path`/users/${userId}/teams`),
    getTeamStats: (teamId: string) => api.get<TeamStatsRecord>(path`/teams/${teamId}/stats`),
    getMyTeams: () => api.get<TeamRecord[]>(path`/users/me/teams`),
    getMyTeamMembers: () => api.get<TeamMemberRecord[]>(path`/users/me/teams/members`),
    getMyTeamUnreads: () => api.get<TeamUnreadRecord[]>(path`/users/me/teams/unread`),

    createTeam: (team: Partial<TeamRecord>) => api.track('api_teams_create').post<TeamRecord>(path`/teams`, team),
    updateTeam: (team: TeamRecord) =>
        api.track('api_teams_update_name', {team_id: team.id}).put<TeamRecord>(path`/teams/${team.id}`, team),
    patchTeam: (patch: TeamPatch) =>
        api.track('api_teams_patch_name', {team_id: patch.id}).put<TeamRecord>(path`/teams/${patch.id}/patch`, patch),
    deleteTeam: (teamId: string) => api.track('api_teams_delete').delete<Acknowledgement>(path`/teams/${teamId}`),

    getTeamMembers: (teamId: string, page = 0, per_page = PER_PAGE_DEFAULT) =>
        api.get<TeamMemberRecord[]>(path`/teams/${teamId}/members`, {page, per_page}),
    getTeamMember: (teamId: string, userId: string) =>
        api.get<TeamMemberRecord>(path`/teams/${teamId}/members/${userId}`),
    addToTeam: (team_id: string, user_id: string) =>
        api.track('api_teams_invite_members', {team_id}).post<TeamMemberRecord>(path`/teams/${team_id}/members`, {
            user_id,
            team_id,
        }),
    joinTeam: (invite_id: string) => api.post<TeamMemberRecord>(path`/teams/members/invite`, undefined, {invite_id}),
    removeFromTeam: (team_id: string, userId: string) =>
        api
            .track('api_teams_remove_members', {team_id})
            .delete<Acknowledgement>(path`/teams/${team_id}/members/${userId}`),

    /** The time of the last change makes a changed icon's address a new one. */
    getTeamIconUrl: (teamId: string, lastIconUpdate?: number) =>
        api.getBaseRoute() + path`/teams/${teamId}/image` + buildQueryString({_: lastIconUpdate || undefined}),
});
