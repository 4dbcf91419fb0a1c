import {type PostListLocation, PostListLocations, Posts} from '@/model/posts/constants';
import {isNotice, isPostEphemeral, isPostPendingOrFailed, isSystemMessage} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';

const {CHANNEL, PERMALINK, SEARCH} = PostListLocations;

/**
 * Returns the action for a tap on a post, or null for none. A search result opens among the posts of its channel, and
 * there a message opens its thread. Ephemeral and deleted posts are removed from the list.
 */
export function getTapAction(
    post: PostRecord,
    location?: PostListLocation,
): 'openPermalink' | 'openThread' | 'remove' | null {
    if (location === SEARCH) {
        return 'openPermalink';
    }
    if (!isNotice(post) && post.state !== Posts.POST_DELETED && !isPostPendingOrFailed(post)) {
        return location === CHANNEL || location === PERMALINK ? 'openThread' : null;
    }
    return isPostEphemeral(post) ? 'remove' : null;
}

/**
 * Whether a long press opens options. Deleted, ephemeral and unsent posts have none, and system messages only if the
 * user may delete them.
 */
export const hasOptions = (post: PostRecord, canDelete: boolean): boolean =>
    (!isSystemMessage(post) || canDelete) && !post.delete_at && !isPostPendingOrFailed(post) && !isPostEphemeral(post);
