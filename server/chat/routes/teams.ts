/*
 * Serves the REST routes for teams and their memberships. Most handlers first turn the path into a
 * team with teamFromPath, which throws unless the signed-in user may see it, then check a
 * permission where the action needs one, and only then call the team rules or read the maps in
 * chat.db. Rows pass through toTeamRecord before they are sent, while membership rows go out as
 * they are. The routes under /users/:user_id also require that the caller may edit that account.
 */
import type {TeamMemberRecord} from '@/model/teams/types';
import type {Chat} from '../chat';
import type {TeamRow} from '../db';
import {notFound} from '../errors';
import {
    type Ctx,
    type Fields,
    hasQueryFlag,
    paginate,
    type Routes,
    readRecord,
    sendOk,
    textField,
    userIdFromPath,
} from '../http';
import {countTeamUnread} from '../rules/channels/reading';
import {assertPermission} from '../rules/permissions';
import {
    assertVisible,
    canJoin,
    canSee,
    createTeam,
    findTeamByName,
    getTeamByInvite,
    joinTeam,
    leaveTeam,
    type TeamPatch,
    toTeamRecord,
    updateTeam,
} from '../rules/teams';
import {getVisibleUsers} from '../rules/users/find_users';
import {getUser} from '../rules/users/users';
import {editableUserFromPath} from './users/users';

/**
 * Spreading false adds nothing, so a key that the client left out is absent from the patch rather
 * than set to undefined. The body {description: 'x'} gives a patch with that one key. An
 * allow_open_invite that is not a real boolean, such as the text "true", is dropped without an
 * error.
 */
function readPatch(body: Fields): TeamPatch {
    return {
        ...(body.display_name !== undefined && {display_name: textField(body, 'display_name')}),
        ...(body.description !== undefined && {description: textField(body, 'description')}),
        ...(typeof body.allow_open_invite === 'boolean' && {allow_open_invite: body.allow_open_invite}),
    };
}

/** Returns the team in the path. Throws unless the user may see it. */
export const teamFromPath = (chat: Chat, c: Ctx): TeamRow =>
    assertVisible(chat, c.get('user'), chat.db.teams.get(c.req.param('team_id') ?? ''));

/** Teams, their members, and the unread counts of a user's teams. */
export const teams: Routes = (api, chat) => {
    const {db} = chat;
    const sendTeam = (c: Ctx, team: TeamRow) => c.json(toTeamRecord(team));

    // Deleted teams are skipped even if their membership rows are still there.
    const getTeamsOfUser = (userId: string) =>
        [...db.teams.values()].filter(team => !team.delete_at && db.teamMembers.get(team.id)?.has(userId));
    const getMembers = (team: TeamRow) => [...(db.teamMembers.get(team.id)?.values() ?? [])];

    api.post('/teams', async c => {
        const user = c.get('user');
        assertPermission(chat, user, 'create_team');
        const body = await readRecord(c);
        // Creating a team needs both names, so display_name is read again here: readPatch leaves
        // it out when the body has none.
        const draft = {
            ...readPatch(body),
            name: textField(body, 'name'),
            display_name: textField(body, 'display_name'),
        };
        return sendTeam(c, createTeam(chat, user, draft));
    });

    api.get('/teams', c => {
        // The filters run before paginate, so total_count is the number of teams this user may
        // see, not the size of the page or of the whole map.
        const seen = [...db.teams.values()].filter(team => !team.delete_at).filter(canSee(chat, c.get('user')));
        const page = paginate(c, seen).map(toTeamRecord);
        return c.json(hasQueryFlag(c, 'include_total_count') ? {teams: page, total_count: seen.length} : page);
    });

    // Must stay ahead of the routes with :team_id, as Hono runs matching handlers in the order of
    // registration. Otherwise /teams/name/stats would ask for the stats of a team with the id
    // "name".
    api.get('/teams/name/:name', c =>
        sendTeam(c, assertVisible(chat, c.get('user'), findTeamByName(chat, c.req.param('name')))),
    );
    api.get('/teams/:team_id', c => sendTeam(c, teamFromPath(chat, c)));

    // Sends the same row that it handed to updateTeam, so the answer relies on that function
    // changing the row in place.
    const updateFromBody = async (c: Ctx) => {
        const team = teamFromPath(chat, c);
        assertPermission(chat, c.get('user'), 'manage_team', {teamId: team.id});
        updateTeam(chat, team, readPatch(await readRecord(c)));
        return sendTeam(c, team);
    };
    api.put('/teams/:team_id', updateFromBody);
    api.put('/teams/:team_id/patch', updateFromBody);

    api.delete('/teams/:team_id', c => {
        const team = teamFromPath(chat, c);
        assertPermission(chat, c.get('user'), 'manage_team', {teamId: team.id});
        // Deleting only stamps the row with a time. The row stays in the map, and the lists above
        // leave it out by its delete_at.
        updateTeam(chat, team, {delete_at: chat.now()});
        return sendOk(c);
    });

    api.get('/teams/:team_id/stats', c => {
        const team = teamFromPath(chat, c);
        const members = getMembers(team);
        // With three members of whom one has a deleted account, this gives a total of 3 and 2
        // active. A member without a user row counts as active.
        return c.json({
            team_id: team.id,
            total_member_count: members.length,
            active_member_count: members.filter(member => !db.users.get(member.user_id)?.delete_at).length,
        });
    });

    api.get('/teams/:team_id/members', c => {
        // Members whom the viewer may not see are removed before paging, so this list can be
        // shorter than total_member_count in the stats.
        const visible = new Set(getVisibleUsers(chat, c.get('user')).map(({id}) => id));
        const members = getMembers(teamFromPath(chat, c)).filter(({user_id}) => visible.has(user_id));
        return c.json(paginate(c, members));
    });

    api.get('/teams/:team_id/members/:user_id', c => {
        const member = db.teamMembers.get(teamFromPath(chat, c).id)?.get(userIdFromPath(c));
        if (!member) {
            throw notFound('team_member');
        }
        return c.json(member);
    });

    api.post('/teams/members/invite', c =>
        c.json(joinTeam(chat, c.get('user'), getTeamByInvite(chat, c.req.query('invite_id'))), 201),
    );

    api.post('/teams/:team_id/members', async c => {
        const team = teamFromPath(chat, c);
        const actor = c.get('user');
        const user = getUser(chat, textField(await readRecord(c), 'user_id'));
        // Users may add themselves to a team that canJoin allows. Adding somebody else, or oneself
        // to any other team, takes the permission.
        if (user.id !== actor.id || !canJoin(chat, user, team)) {
            assertPermission(chat, actor, 'add_user_to_team', {teamId: team.id});
        }
        return c.json(joinTeam(chat, user, team), 201);
    });

    api.delete('/teams/:team_id/members/:user_id', c => {
        const team = teamFromPath(chat, c);
        const user = getUser(chat, userIdFromPath(c));
        // Leaving a team oneself needs no permission, only removing others does.
        if (user.id !== c.get('user').id) {
            assertPermission(chat, c.get('user'), 'remove_user_from_team', {teamId: team.id});
        }
        leaveTeam(chat, user, team);
        return sendOk(c);
    });

    api.get('/users/:user_id/teams', c => c.json(getTeamsOfUser(editableUserFromPath(chat, c).id).map(toTeamRecord)));

    api.get('/users/:user_id/teams/members', c => {
        const {id} = editableUserFromPath(chat, c);
        const members = getTeamsOfUser(id).map(team => db.teamMembers.get(team.id)?.get(id));
        // getTeamsOfUser has already checked the membership, so this filter mainly narrows the
        // type.
        return c.json(members.filter((member): member is TeamMemberRecord => member !== undefined));
    });

    api.get('/users/:user_id/teams/unread', c => {
        const user = editableUserFromPath(chat, c);
        return c.json(getTeamsOfUser(user.id).map(team => countTeamUnread(chat, user, team.id)));
    });
};
