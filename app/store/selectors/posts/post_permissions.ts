import {isPostOwner, isSystemMessage} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import {Permissions} from '@/model/roles/permissions';
import {getTeamIdOfChannel} from '@/store/selectors/channels/channels';
import {isChannelReadOnlyById} from '@/store/selectors/channels/default_channel';
import {getConfig} from '@/store/selectors/config';
import {getCurrentUserId} from '@/store/selectors/current';
import {haveIChannelPermission} from '@/store/selectors/users/roles';
import type {GlobalState} from '@/store/state';

/** Whether a post is older than the server allows for editing, in seconds. -1 or no number means no limit. */
function isTooOldToEdit(post: PostRecord, now: number, limit?: string): boolean {
    const seconds = Number.parseInt(limit ?? '', 10);
    return seconds !== -1 && post.create_at + seconds * 1000 <= now;
}

/** The team and the channel whose permissions apply. For direct and group messages, that is the current team. */
const getScope = (state: GlobalState, {channel_id: channel}: PostRecord) => ({
    team: getTeamIdOfChannel(state, channel),
    channel,
});

/**
 * Whether the user may edit the post, by their permissions and the server's time limit. False for system messages, and
 * while the user's roles are not loaded. `now` is a time of the server's clock.
 */
export function canEditPost(state: GlobalState, post: PostRecord | null | undefined, now: number): boolean {
    if (!post || isSystemMessage(post) || isTooOldToEdit(post, now, getConfig(state).PostEditTimeLimit)) {
        return false;
    }
    const needed = isPostOwner(getCurrentUserId(state), post)
        ? [Permissions.EDIT_POST]
        : [Permissions.EDIT_POST, Permissions.EDIT_OTHERS_POSTS];
    return needed.every(permission => haveIChannelPermission(state, {...getScope(state, post), permission}));
}

/** Whether the user may delete the post. Returns `defaultAnswer` while the user's roles are not loaded. */
export function canDeletePost(state: GlobalState, post?: PostRecord | null, defaultAnswer = false): boolean {
    if (!post) {
        return false;
    }
    const isOwn = isPostOwner(getCurrentUserId(state), post);
    const permission = isOwn ? Permissions.DELETE_POST : Permissions.DELETE_OTHERS_POSTS;
    return haveIChannelPermission(state, {...getScope(state, post), permission, default: defaultAnswer});
}

/** Whether the server gives the user public links to the files of a post. False while the user's roles are not loaded. */
export const canGetPublicLinks = (state: GlobalState, post?: PostRecord): boolean =>
    getConfig(state).EnablePublicLink === 'true' &&
    post !== undefined &&
    haveIChannelPermission(state, {...getScope(state, post), permission: Permissions.GET_PUBLIC_LINK});

/** Like `canDeletePost`, but false in an archived channel, or one that is not stored. */
export const canDeleteListedPost = (state: GlobalState, post?: PostRecord): boolean =>
    state.entities.channels.channels[post?.channel_id ?? '']?.delete_at === 0 && canDeletePost(state, post);

/** Whether a channel is archived or read-only. */
export const isChannelLocked = (state: GlobalState, channelId: string): boolean =>
    Boolean(state.entities.channels.channels[channelId]?.delete_at) || isChannelReadOnlyById(state, channelId);

/**
 * Whether the user may add reactions, or remove them, depending on `permission`. False in a locked channel. True while
 * the roles are not loaded.
 */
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
