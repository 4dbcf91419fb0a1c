import {General} from '@/model/general';
import type {TeamMemberRecord, TeamRecord} from '@/model/teams/types';
import type {Chat} from '../chat';
import {getInnerMap, type StoredFile, type TeamRow, type UserRow} from '../db';
import {ApiError, notFound} from '../errors';
import {createDefaultChannels, joinDefaultChannels, leaveTeamChannels} from './channels/team_channels';
import {hasPermission, isGuest} from './permissions';

export type TeamPatch = Partial<Pick<TeamRow, 'display_name' | 'description' | 'type' | 'allow_open_invite'>>;
export type NewTeam = TeamPatch & Pick<TeamRow, 'name' | 'display_name'>;

/** Names that are paths of the server or the app. */
const RESERVED_NAMES = ['admin', 'api', 'channels', 'login', 'oauth', 'plugins', 'post', 'signup', 'error'];

/** Creates a team with its default channels, and with its creator as administrator. */
export function createTeam(chat: Chat, creator: UserRow, draft: NewTeam): TeamRow {
    const {teams} = chat.db;
    if (!/^[a-z][a-z0-9-]+$/.test(draft.name) || RESERVED_NAMES.includes(draft.name)) {
        throw new ApiError(400, 'model.team.is_valid.characters.app_error', 'This name cannot be used in addresses.');
    }
    if (findTeamByName(chat, draft.name)) {
        throw new ApiError(400, 'app.team.save.existing.app_error', 'A team with that name already exists.');
    }
    const time = chat.now();
    const team: TeamRow = {
        id: chat.newId(),
        description: '',
        type: 'O',
        allow_open_invite: true,
        create_at: time,
        update_at: time,
        delete_at: 0,
        last_team_icon_update: 0,
        invite_id: chat.newId(),
        ...draft,
    };
    teams.set(team.id, team);
    setMember(chat, creator, team, 'team_user team_admin');
    createDefaultChannels(chat, creator, team.id);
    return team;
}

export const findTeamByName = (chat: Chat, name: string): TeamRow | undefined =>
    [...chat.db.teams.values()].find(team => team.name === name);

/** Returns the team with this `invite_id`. Throws if there is none. */
export function getTeamByInvite(chat: Chat, inviteId: string | undefined): TeamRow {
    const team = [...chat.db.teams.values()].find(({invite_id}) => invite_id === inviteId);
    if (!team) {
        throw notFound('team');
    }
    return team;
}

/** Returns the given team. Throws if it is undefined, or if the user is neither a member nor may list it. */
export function assertVisible(chat: Chat, viewer: UserRow, team: TeamRow | undefined): TeamRow {
    if (!team || !canSee(chat, viewer)(team)) {
        throw notFound('team');
    }
    return team;
}

/** Returns a filter for the teams that the viewer is a member of or may list. */
export const canSee = (chat: Chat, viewer: UserRow) => (team: TeamRow) =>
    chat.db.teamMembers.get(team.id)?.has(viewer.id) ||
    hasPermission(chat, viewer, team.allow_open_invite ? 'list_public_teams' : 'list_private_teams');

/** Whether the user may join the team without being invited or added. */
export const canJoin = (chat: Chat, user: UserRow, team: TeamRow): boolean =>
    hasPermission(chat, user, team.allow_open_invite ? 'join_public_teams' : 'join_private_teams');

function setMember(chat: Chat, user: UserRow, team: TeamRow, roles: string): TeamMemberRecord {
    const member = {
        team_id: team.id,
        user_id: user.id,
        roles,
        delete_at: 0,
        scheme_user: roles.includes(General.TEAM_USER_ROLE),
        scheme_admin: roles.includes(General.TEAM_ADMIN_ROLE),
    };
    getInnerMap(chat.db.teamMembers, team.id).set(user.id, member);
    return member;
}

/** Adds a user to a team and, except for guests, to its default channels. Keeps an existing membership. */
export function joinTeam(chat: Chat, user: UserRow, team: TeamRow): TeamMemberRecord {
    const member = chat.db.teamMembers.get(team.id)?.get(user.id);
    if (member) {
        return member;
    }
    const joined = setMember(chat, user, team, isGuest(user) ? General.TEAM_GUEST_ROLE : General.TEAM_USER_ROLE);
    joinDefaultChannels(chat, user, team.id);
    chat.hub.publish('added_to_team', {team_id: team.id, user_id: user.id}, {user_id: user.id});
    return joined;
}

/** Removes a user from a team and all of its channels. */
export function leaveTeam(chat: Chat, user: UserRow, team: TeamRow): void {
    leaveTeamChannels(chat, user, team.id);
    chat.hub.publish('leave_team', {team_id: team.id, user_id: user.id}, {team_id: team.id});
    chat.db.teamMembers.get(team.id)?.delete(user.id);
}

/** Changes fields of a team, and sends it to its members. */
export function updateTeam(chat: Chat, team: TeamRow, patch: Partial<TeamRow>): void {
    Object.assign(team, patch, {update_at: chat.now()});
    chat.hub.publish('update_team', {team: JSON.stringify(toTeamRecord(team))}, {team_id: team.id});
}

export const setTeamIcon = (chat: Chat, team: TeamRow, icon: StoredFile): void =>
    updateTeam(chat, team, {icon, last_team_icon_update: chat.now()});

/** Returns the team as it is sent to clients, without its icon and `invite_id`. */
export const toTeamRecord = ({icon, invite_id, ...team}: TeamRow): TeamRecord => team;
