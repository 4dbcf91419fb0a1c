/*
 * Decides whether a user may edit a post, first by the post itself and its age, then by
 * permissions in the channel.
 */
import {isPostOwner, isSystemMessage} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import {Permissions} from '@/model/roles/permissions';
import type {ClientConfig} from '@/model/server';
import type {GlobalState} from '@/store/state';
import {haveIChannelPermission} from './roles';

/** Whether the server's time for editing, in seconds, has passed. −1 and what is no number set no limit. */
function isTooOldToEdit(post: PostRecord, limit?: string): boolean {
    const seconds = Number.parseInt(limit ?? '', 10);
    // Without its own check, −1 would put the deadline one second before the post's creation. NaN
    // makes the comparison false. With a limit of 300, editing ends 300,000 ms after `create_at`.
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
    // Another user's post takes both permissions, not just the second.
    const needed = isPostOwner(userId, post)
        ? [Permissions.EDIT_POST]
        : [Permissions.EDIT_POST, Permissions.EDIT_OTHERS_POSTS];
    return needed.every(permission => haveIChannelPermission(state, {team: teamId, channel: channelId, permission}));
}
