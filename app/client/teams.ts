import type {TeamRecord, TeamStatsRecord} from '@/model/teams/types';
import * as a from './answers';
import {PER_PAGE_DEFAULT} from './constants';
import type {ClientCore} from './core';
import {path} from './path';
import {buildQueryString} from './query';
import type {Shape} from './shape';

export interface TeamPage {
    teams: TeamRecord[];
    total_count: number;
}

/** The changed fields of a team, and the team's id. */
export type TeamPatch = Partial<TeamRecord> & Pick<TeamRecord, 'id'>;

export const teams = (api: ClientCore) => ({
    getTeams: <Total extends boolean = false>(
        page = 0,
        per_page = PER_PAGE_DEFAULT,
        include_total_count = false as Total,
    ) => {
        const shape = include_total_count ? a.record<TeamPage>({teams: a.list(a.team)}) : a.list(a.team);
        return api.get(shape as Shape<Total extends true ? TeamPage : TeamRecord[]>, path`/teams`, {
            page,
            per_page,
            include_total_count,
        });
    },
    getTeam: (teamId: string) => api.get(a.team, path`/teams/${teamId}`),
    getTeamByName: (name: string) => api.track('api_teams_get_team_by_name').get(a.team, path`/teams/name/${name}`),
    getTeamsForUser: (userId: string) => api.get(a.list(a.team), path`/users/${userId}/teams`),
    getTeamStats: (teamId: string) => api.get(a.record<TeamStatsRecord>(), path`/teams/${teamId}/stats`),
    getMyTeams: () => api.get(a.list(a.team), path`/users/me/teams`),
    getMyTeamMembers: () => api.get(a.list(a.teamMember), path`/users/me/teams/members`),
    getMyTeamUnreads: () => api.get(a.list(a.teamUnread), path`/users/me/teams/unread`),

    createTeam: (team: Partial<TeamRecord>) => api.track('api_teams_create').post(a.team, path`/teams`, team),
    updateTeam: (team: TeamRecord) =>
        api.track('api_teams_update_name', {team_id: team.id}).put(a.team, path`/teams/${team.id}`, team),
    patchTeam: (patch: TeamPatch) =>
        api.track('api_teams_patch_name', {team_id: patch.id}).put(a.team, path`/teams/${patch.id}/patch`, patch),
    deleteTeam: (teamId: string) => api.track('api_teams_delete').delete(a.done, path`/teams/${teamId}`),

    getTeamMembers: (teamId: string, page = 0, per_page = PER_PAGE_DEFAULT) =>
        api.get(a.list(a.teamMember), path`/teams/${teamId}/members`, {page, per_page}),
    getTeamMember: (teamId: string, userId: string) => api.get(a.teamMember, path`/teams/${teamId}/members/${userId}`),
    addToTeam: (team_id: string, user_id: string) =>
        api.track('api_teams_invite_members', {team_id}).post(a.teamMember, path`/teams/${team_id}/members`, {
            user_id,
            team_id,
        }),
    joinTeam: (invite_id: string) => api.post(a.teamMember, path`/teams/members/invite`, undefined, {invite_id}),
    removeFromTeam: (team_id: string, userId: string) =>
        api.track('api_teams_remove_members', {team_id}).delete(a.done, path`/teams/${team_id}/members/${userId}`),

    /** The time of the last change is part of the URL, so that browsers load a changed icon. */
    getTeamIconUrl: (teamId: string, lastIconUpdate?: number) =>
        api.getBaseRoute() + path`/teams/${teamId}/image` + buildQueryString({_: lastIconUpdate || undefined}),
});
