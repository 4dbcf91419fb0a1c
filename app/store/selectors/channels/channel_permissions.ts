import {isArchivedChannel, isDefault} from '@/model/channels/channels';
import type {ChannelRecord, ChannelType} from '@/model/channels/types';
import {Permissions} from '@/model/roles/permissions';
import {getCurrentChannelId} from '@/store/selectors/current';
import {haveIChannelPermission, haveITeamPermission} from '@/store/selectors/users/roles';
import type {GlobalState} from '@/store/state';
import {getStoredChannel} from './channels';

/** The permission required in public and in private channels. Direct and group channels require none. */
type ByType = Partial<Record<ChannelType, string>>;

const CREATE: ByType = {O: Permissions.CREATE_PUBLIC_CHANNEL, P: Permissions.CREATE_PRIVATE_CHANNEL};
const DELETE: ByType = {O: Permissions.DELETE_PUBLIC_CHANNEL, P: Permissions.DELETE_PRIVATE_CHANNEL};
const MANAGE: ByType = {
    O: Permissions.MANAGE_PUBLIC_CHANNEL_PROPERTIES,
    P: Permissions.MANAGE_PRIVATE_CHANNEL_PROPERTIES,
};
const MANAGE_MEMBERS: ByType = {
    O: Permissions.MANAGE_PUBLIC_CHANNEL_MEMBERS,
    P: Permissions.MANAGE_PRIVATE_CHANNEL_MEMBERS,
};

/** Whether the user can create a channel of this type. Direct and group channels need no permission. */
export function showCreateOption(state: GlobalState, teamId: string, type: ChannelType): boolean {
    const permission = CREATE[type];
    return !permission || haveITeamPermission(state, {team: teamId, permission});
}

const isPermitted =
    (permissions: ByType) =>
    (state: GlobalState, channel: ChannelRecord): boolean => {
        const permission = permissions[channel.type];
        return !permission || haveIChannelPermission(state, {channel: channel.id, team: channel.team_id, permission});
    };

/** Whether the user is permitted to archive the channel. Always true for direct and group channels. */
export const showDeleteOption = isPermitted(DELETE);
/**
 * Whether the user is permitted to edit the channel's name, header and purpose. Always true for direct and group
 * channels.
 */
export const showManagementOptions = isPermitted(MANAGE);

/** The members of direct and group channels never change. */
export const canManageMembers = (state: GlobalState, channel: ChannelRecord): boolean =>
    channel.team_id !== '' && isPermitted(MANAGE_MEMBERS)(state, channel);

/**
 * Whether the user can add members to a channel, by default the current one, and remove them. Always false for default,
 * archived, direct and group channels.
 */
export function canManageChannelMembers(state: GlobalState, channelId = getCurrentChannelId(state)): boolean {
    const channel = getStoredChannel(state, channelId);
    return (
        channel !== undefined && !isArchivedChannel(channel) && !isDefault(channel) && canManageMembers(state, channel)
    );
}
