import type {TeamMemberRecord} from '@/model/teams/types';
import type {Chat} from '../chat';
import type {TeamRow} from '../db';
import {notFound} from '../errors';
import {type Ctx, done, type Fields, flag, paged, type Routes, readRecord, text, userIdOf} from '../http';
import {countTeamUnread} from '../rules/channels/reading';
import {
    canJoin,
    canSee,
    createTeam,
    findTeam,
    joinTeam,
    leaveTeam,
    type TeamPatch,
    teamOfInvite,
    updateTeam,
    visibleTeam,
    withoutSecrets,
} from '../rules/teams';
import {demand} from '../rules/users/permissions';
import {getUser} from '../rules/users/users';
import {editableUser} from './users/users';

function readPatch(body: Fields): TeamPatch {
    return {
        ...(body.display_name !== undefined && {display_name: text(body, 'display_name')}),
        ...(body.description !== undefined && {description: text(body, 'description')}),
        ...(typeof body.allow_open_invite === 'boolean' && {allow_open_invite: body.allow_open_invite}),
    };
}

/** The team that the path names, when whoever asks may know of it. */
export const teamOf = (chat: Chat, c: Ctx): TeamRow =>
    visibleTeam(chat, c.get('user'), chat.db.teams.get(c.req.param('team_id') ?? ''));

export const teams: Routes = (api, chat) => {
    const {db} = chat;
    const show = (c: Ctx, team: TeamRow) => c.json(withoutSecrets(team));

    const teamsOfUser = (userId: string) =>
        [...db.teams.values()].filter(team => !team.delete_at && db.teamMembers.get(team.id)?.has(userId));
    const membersOf = (team: TeamRow) => [...(db.teamMembers.get(team.id)?.values() ?? [])];

    api.post('/teams', async c => {
        const user = c.get('user');
        demand(chat, user, 'create_team');
        const body = await readRecord(c);
        const draft = {...readPatch(body), name: text(body, 'name'), display_name: text(body, 'display_name')};
        return show(c, createTeam(chat, user, draft));
    });

    api.get('/teams', c => {
        const seen = [...db.teams.values()].filter(team => !team.delete_at).filter(canSee(chat, c.get('user')));
        const page = paged(c, seen).map(withoutSecrets);
        return c.json(flag(c, 'include_total_count') ? {teams: page, total_count: seen.length} : page);
    });

    api.get('/teams/name/:name', c => show(c, visibleTeam(chat, c.get('user'), findTeam(chat, c.req.param('name')))));
    api.get('/teams/:team_id', c => show(c, teamOf(chat, c)));

    const change = async (c: Ctx) => {
        const team = teamOf(chat, c);
        demand(chat, c.get('user'), 'manage_team', {teamId: team.id});
        updateTeam(chat, team, readPatch(await readRecord(c)));
        return show(c, team);
    };
    api.put('/teams/:team_id', change);
    api.put('/teams/:team_id/patch', change);

    api.delete('/teams/:team_id', c => {
        const team = teamOf(chat, c);
        demand(chat, c.get('user'), 'manage_team', {teamId: team.id});
        updateTeam(chat, team, {delete_at: chat.now()});
        return done(c);
    });

    api.get('/teams/:team_id/stats', c => {
        const team = teamOf(chat, c);
        const members = membersOf(team);
        return c.json({
            team_id: team.id,
            total_member_count: members.length,
            active_member_count: members.filter(member => !db.users.get(member.user_id)?.delete_at).length,
        });
    });

    api.get('/teams/:team_id/members', c => c.json(paged(c, membersOf(teamOf(chat, c)))));

    api.get('/teams/:team_id/members/:user_id', c => {
        const member = db.teamMembers.get(teamOf(chat, c).id)?.get(userIdOf(c));
        if (!member) {
            throw notFound('team_member');
        }
        return c.json(member);
    });

    api.post('/teams/members/invite', c =>
        c.json(joinTeam(chat, c.get('user'), teamOfInvite(chat, c.req.query('invite_id'))), 201),
    );

    api.post('/teams/:team_id/members', async c => {
        const team = teamOf(chat, c);
        const actor = c.get('user');
        const user = getUser(chat, text(await readRecord(c), 'user_id'));
        if (user.id !== actor.id || !canJoin(chat, user, team)) {
            demand(chat, actor, 'add_user_to_team', {teamId: team.id});
        }
        return c.json(joinTeam(chat, user, team), 201);
    });

    api.delete('/teams/:team_id/members/:user_id', c => {
        const team = teamOf(chat, c);
        const user = getUser(chat, userIdOf(c));
        if (user.id !== c.get('user').id) {
            demand(chat, c.get('user'), 'remove_user_from_team', {teamId: team.id});
        }
        leaveTeam(chat, user, team);
        return done(c);
    });

    api.get('/users/:user_id/teams', c => c.json(teamsOfUser(editableUser(chat, c).id).map(withoutSecrets)));

    api.get('/users/:user_id/teams/members', c => {
        const {id} = editableUser(chat, c);
        const members = teamsOfUser(id).map(team => db.teamMembers.get(team.id)?.get(id));
        return c.json(members.filter((member): member is TeamMemberRecord => member !== undefined));
    });

    api.get('/users/:user_id/teams/unread', c => {
        const user = editableUser(chat, c);
        return c.json(teamsOfUser(user.id).map(team => countTeamUnread(chat, user, team.id)));
    });
};
