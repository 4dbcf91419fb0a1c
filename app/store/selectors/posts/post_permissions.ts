import {isPostOwner, isSystemMessage} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import {Permissions} from '@/model/roles/permissions';
import {isChannelReadOnlyById} from '@/store/selectors/channels/default_channel';
import {getConfig} from '@/store/selectors/config';
import {getCurrentTeamId, getCurrentUserId} from '@/store/selectors/current';
import {haveIChannelPermission} from '@/store/selectors/users/roles';
import type {GlobalState} from '@/store/state';

/** Whether the server's time for editing, in seconds, has passed. −1 and what is no number set no limit. */
function isTooOldToEdit(post: PostRecord, limit?: string): boolean {
    const seconds = Number.parseInt(limit ?? '', 10);
    return seconds !== -1 && post.create_at + seconds * 1000 <= Date.now();
}

/** Where a post is. Conversations belong to no team, and their posts to the one that is open. */
const placeOf = (state: GlobalState, {channel_id: channel}: PostRecord) => ({
    team: state.entities.channels.channels[channel]?.team_id || getCurrentTeamId(state),
    channel,
});

export function canEditPost(state: GlobalState, post?: PostRecord | null): boolean {
    if (!post || isSystemMessage(post) || isTooOldToEdit(post, getConfig(state).PostEditTimeLimit)) {
        return false;
    }
    const needed = isPostOwner(getCurrentUserId(state), post)
        ? [Permissions.EDIT_POST]
        : [Permissions.EDIT_POST, Permissions.EDIT_OTHERS_POSTS];
    return needed.every(permission => haveIChannelPermission(state, {...placeOf(state, post), permission}));
}

/** With the answer to give while the user's roles are not known yet. */
export function canDeletePost(state: GlobalState, post?: PostRecord | null, defaultAnswer = false): boolean {
    if (!post) {
        return false;
    }
    const isOwn = isPostOwner(getCurrentUserId(state), post);
    const permission = isOwn ? Permissions.DELETE_POST : Permissions.DELETE_OTHERS_POSTS;
    return haveIChannelPermission(state, {...placeOf(state, post), permission, default: defaultAnswer});
}

/** Nothing is deleted in a channel that is archived, or that the store lacks. */
export const canDeleteListedPost = (state: GlobalState, post?: PostRecord): boolean =>
    state.entities.channels.channels[post?.channel_id ?? '']?.delete_at === 0 && canDeletePost(state, post);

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
