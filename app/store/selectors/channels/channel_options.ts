/*
 * Works out what the current user may do with the current channel, as a set of flags. Each flag
 * joins facts about the channel, such as its type or whether it is archived or read-only, with the
 * user's permissions. The permission helpers for editing and archiving also say yes for direct and
 * group channels, so conversations have to be ruled out here where an action does not suit them.
 */
import {isArchivedChannel, isConversation, isDefault, isOpenChannel} from '@/model/channels/channels';
import {Permissions} from '@/model/roles/permissions';
import {isGuestUser} from '@/model/roles/roles';
import {isAdmin} from '@/model/users/users';
import {getCurrentTeamId, getCurrentUser} from '@/store/selectors/current';
import {haveIChannelPermission, haveITeamPermission} from '@/store/selectors/users/roles';
import {getCurrentUserRoles} from '@/store/selectors/users/users';
import type {GlobalState} from '@/store/state';
import {canManageChannelMembers, showDeleteOption, showManagementOptions} from './channel_permissions';
import {getCurrentChannel} from './channels';
import {isCurrentChannelReadOnly} from './default_channel';

/**
 * Returned while no current channel is stored. Its type is also the result type, so a new flag has
 * to be added here too.
 */
const NOTHING = {
    canManageMembers: false,
    canConvert: false,
    canEdit: false,
    canLeave: false,
    canArchive: false,
    canUnarchive: false,
};

/**
 * The actions that the channel info screen offers for the current channel. `canLeave` is false for direct and group
 * channels, which the screen lets the user close instead.
 */
export function getChannelOptions(state: GlobalState): typeof NOTHING {
    const channel = getCurrentChannel(state);
    if (!channel) {
        return NOTHING;
    }
    const team = getCurrentTeamId(state);
    const isArchived = isArchivedChannel(channel);
    const isReadOnly = isCurrentChannelReadOnly(state);
    // Only guests can leave a default channel. `canArchive` builds on this value: it keeps
    // conversations from being archived, and also a default channel for everyone but guests.
    const canLeave = isDefault(channel) ? isGuestUser(getCurrentUser(state)) : !isConversation(channel);
    const convert = {
        channel: channel.id,
        team,
        permission: Permissions.CONVERT_PUBLIC_CHANNEL_TO_PRIVATE,
        default: isAdmin(getCurrentUserRoles(state)),
    };
    return {
        canManageMembers: canManageChannelMembers(state) && !channel.group_constrained,
        canConvert: isOpenChannel(channel) && !isDefault(channel) && haveIChannelPermission(state, convert),
        canEdit: !isReadOnly && showManagementOptions(state, channel),
        canLeave,
        canArchive: !isArchived && canLeave && !isReadOnly && showDeleteOption(state, channel),
        canUnarchive:
            isArchived &&
            !isConversation(channel) &&
            haveITeamPermission(state, {team, permission: Permissions.MANAGE_TEAM}),
    };
}
