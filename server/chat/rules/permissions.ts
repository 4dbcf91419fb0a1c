/*
 * Decides what a user may do from the roles held in the system, a team and a channel. The table
 * here only describes the roles of a new server; createDefaultRoles makes records of it, and
 * hasPermission reads the records in the database, so editing the table leaves stored roles as
 * they are. Grants add up: no role takes away what another gives.
 */
import {General} from '@/model/general';
import {Permissions} from '@/model/roles/permissions';
import type {RoleRecord} from '@/model/roles/roles';
import type {Chat} from '../chat';
import type {UserRow} from '../db';
import {forbidden} from '../errors';

/**
 * Keeps only the string values of Permissions; the filter of allPermissions does the same at run
 * time.
 */
type Permission = Extract<(typeof Permissions)[keyof typeof Permissions], string>;

const P = Permissions;

const allPermissions = Object.values(P).filter(permission => typeof permission === 'string');

/**
 * Also spread into the channel user's list, so a permission added here reaches guests and users
 * alike.
 */
const channelGuest: Permission[] = [
    P.READ_CHANNEL,
    P.CREATE_POST,
    P.EDIT_POST,
    P.DELETE_POST,
    P.ADD_REACTION,
    P.REMOVE_REACTION,
    P.UPLOAD_FILE,
    P.USE_SLASH_COMMANDS,
    P.USE_CHANNEL_MENTIONS,
];

const teamUser: Permission[] = [
    P.VIEW_TEAM,
    P.LIST_TEAM_CHANNELS,
    P.JOIN_PUBLIC_CHANNELS,
    P.READ_PUBLIC_CHANNEL,
    P.CREATE_PUBLIC_CHANNEL,
    P.CREATE_PRIVATE_CHANNEL,
    P.INVITE_USER,
    P.ADD_USER_TO_TEAM,
];

/**
 * Shared by team and channel administrators. Held through the team, it applies in the team's
 * channels, because hasPermission also looks up the roles in a channel's team.
 */
const moderation: Permission[] = [
    P.DELETE_POST,
    P.DELETE_OTHERS_POSTS,
    P.REMOVE_OTHERS_REACTIONS,
    P.MANAGE_CHANNEL_ROLES,
    P.CONVERT_PUBLIC_CHANNEL_TO_PRIVATE,
];

/**
 * A role has only what its own list names or spreads. The team administrator's list lacks
 * VIEW_TEAM, for example, so that has to come from another role.
 */
const PERMISSIONS_OF_ROLE: Record<string, Permission[]> = {
    [General.SYSTEM_GUEST_ROLE]: [P.CREATE_DIRECT_CHANNEL, P.CREATE_GROUP_CHANNEL],
    [General.SYSTEM_USER_ROLE]: [
        P.CREATE_DIRECT_CHANNEL,
        P.CREATE_GROUP_CHANNEL,
        P.LIST_PUBLIC_TEAMS,
        P.JOIN_PUBLIC_TEAMS,
        P.CREATE_TEAM,
        P.VIEW_MEMBERS,
        P.CREATE_EMOJIS,
        P.DELETE_EMOJIS,
    ],
    [General.SYSTEM_ADMIN_ROLE]: allPermissions,
    [General.TEAM_GUEST_ROLE]: [P.VIEW_TEAM],
    [General.TEAM_USER_ROLE]: teamUser,
    [General.TEAM_ADMIN_ROLE]: [
        ...moderation,
        P.MANAGE_TEAM,
        P.MANAGE_TEAM_ROLES,
        P.REMOVE_USER_FROM_TEAM,
        P.IMPORT_TEAM,
        P.MANAGE_SLASH_COMMANDS,
        P.MANAGE_OTHERS_SLASH_COMMANDS,
        P.MANAGE_INCOMING_WEBHOOKS,
        P.MANAGE_OUTGOING_WEBHOOKS,
    ],
    [General.CHANNEL_GUEST_ROLE]: channelGuest,
    [General.CHANNEL_USER_ROLE]: [
        ...channelGuest,
        P.GET_PUBLIC_LINK,
        P.USE_GROUP_MENTIONS,
        P.MANAGE_PUBLIC_CHANNEL_MEMBERS,
        P.MANAGE_PRIVATE_CHANNEL_MEMBERS,
        P.MANAGE_PUBLIC_CHANNEL_PROPERTIES,
        P.MANAGE_PRIVATE_CHANNEL_PROPERTIES,
        P.DELETE_PUBLIC_CHANNEL,
        P.DELETE_PRIVATE_CHANNEL,
    ],
    [General.CHANNEL_ADMIN_ROLE]: moderation,
};

/** Returns the roles of a new server with their permissions, without storing them. */
export const createDefaultRoles = (chat: Chat): RoleRecord[] =>
    Object.entries(PERMISSIONS_OF_ROLE).map(([name, permissions]) => ({
        id: chat.newId(),
        name,
        display_name: name.replaceAll('_', ' '),
        permissions: [...permissions],
    }));

export interface PermissionScope {
    teamId?: string;
    /** Also includes the user's roles in the channel's team. */
    channelId?: string;
}

export const isGuest = ({roles}: UserRow): boolean => roles.split(' ').includes(General.SYSTEM_GUEST_ROLE);

/** Whether one of the user's roles, in the system, the team or the channel, grants the permission. */
export function hasPermission(
    chat: Chat,
    user: UserRow,
    permission: Permission,
    {teamId, channelId}: PermissionScope = {},
): boolean {
    const {db} = chat;
    // A given teamId wins over the channel's own team. A channel that isn't found gives no team,
    // and the team roles drop out.
    const team = teamId ?? (channelId && db.channels.get(channelId)?.team_id);
    // Where the user is no member, the entry is undefined and grants nothing.
    const held = [
        user.roles,
        team && db.teamMembers.get(team)?.get(user.id)?.roles,
        channelId && db.channelMembers.get(channelId)?.get(user.id)?.roles,
    ];
    // A role name without a stored record grants nothing either, and doesn't throw.
    return held.some(roles => roles?.split(' ').some(name => db.roles.get(name)?.permissions.includes(permission)));
}

/**
 * Without a scope, only the user's system roles count.
 */
export function assertPermission(chat: Chat, user: UserRow, permission: Permission, scope?: PermissionScope): void {
    if (!hasPermission(chat, user, permission, scope)) {
        throw forbidden();
    }
}
