/*
 * Gathers the user's rights to join and create channels in the current team into one object. It is
 * a new object at each call, so components select it with `sameFields` to avoid rendering when no
 * right has changed.
 */
import {Permissions} from '@/model/roles/permissions';
import {showCreateOption} from '@/store/selectors/channels/channel_permissions';
import {getCurrentTeamId} from '@/store/selectors/current';
import {haveITeamPermission} from '@/store/selectors/users/roles';
import type {GlobalState} from '@/store/state';

/** Returns which channels the user may join and create in the current team. */
export function getChannelPermissions(state: GlobalState) {
    const team = getCurrentTeamId(state);
    return {
        canJoinPublic: haveITeamPermission(state, {team, permission: Permissions.JOIN_PUBLIC_CHANNELS}),
        canCreatePublic: showCreateOption(state, team, 'O'),
        canCreatePrivate: showCreateOption(state, team, 'P'),
    };
}
