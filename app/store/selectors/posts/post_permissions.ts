import {isPostOwner, isSystemMessage} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import {Permissions} from '@/model/roles/permissions';
import type {ClientConfig} from '@/model/server';
import {isChannelReadOnlyById} from '@/store/selectors/channels/default_channel';
import {getCurrentTeamId, getCurrentUserId} from '@/store/selectors/current';
import {haveIChannelPermission} from '@/store/selectors/users/roles';
import type {GlobalState} from '@/store/state';

/** Whether the server's time for editing, in seconds, has passed. −1 and what is no number set no limit. */
function isTooOldToEdit(post: PostRecord, limit?: string): boolean {
    const seconds = Number.parseInt(limit ?? '', 10);
    return seconds !== -1 && post.create_at + seconds * 1000 <= Date.now();
}

export function canEditPost(
    state: GlobalState,
    config: ClientConfig,
    teamId: string,
    channelId: string,
    userId: string,
    post?: PostRecord | null,
): boolean {
    if (!post || isSystemMessage(post) || isTooOldToEdit(post, config.PostEditTimeLimit)) {
        return false;
    }
    const needed = isPostOwner(userId, post)
        ? [Permissions.EDIT_POST]
        : [Permissions.EDIT_POST, Permissions.EDIT_OTHERS_POSTS];
    return needed.every(permission => haveIChannelPermission(state, {team: teamId, channel: channelId, permission}));
}

/** With the answer to give while the user's roles are not known yet. */
export function canDeletePost(
    state: GlobalState,
    teamId: string,
    channelId: string,
    post: PostRecord | null | undefined,
    defaultAnswer = false,
): boolean {
    const permission =
        post && isPostOwner(getCurrentUserId(state), post) ? Permissions.DELETE_POST : Permissions.DELETE_OTHERS_POSTS;
    return (
        Boolean(post) &&
        haveIChannelPermission(state, {team: teamId, channel: channelId, permission, default: defaultAnswer})
    );
}

/** Nothing is deleted in a channel that is archived, or that the store lacks. */
export function canDeleteListedPost(state: GlobalState, post?: PostRecord): boolean {
    const channel = state.entities.channels.channels[post?.channel_id ?? ''];
    return (
        channel?.delete_at === 0 && canDeletePost(state, channel.team_id || getCurrentTeamId(state), channel.id, post)
    );
}

/** An archived channel and one that is only read stay as they are. */
export const isChannelLocked = (state: GlobalState, channelId: string): boolean =>
    Boolean(state.entities.channels.channels[channelId]?.delete_at) || isChannelReadOnlyById(state, channelId);

/** Adding reactions and taking them back are permitted apart. Both are as long as the user's roles are not known. */
export const canReact = (
    state: GlobalState,
    channelId: string,
    permission: typeof Permissions.ADD_REACTION | typeof Permissions.REMOVE_REACTION,
): boolean =>
    !isChannelLocked(state, channelId) &&
    haveIChannelPermission(state, {
        team: state.entities.channels.channels[channelId]?.team_id,
        channel: channelId,
        permission,
        default: true,
    });
