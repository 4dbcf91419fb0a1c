import {type PostListLocation, PostListLocations, Posts} from '@/model/posts/constants';
import {fromAutoResponder, isPostEphemeral, isPostPendingOrFailed, isSystemMessage} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';

const {CHANNEL, PERMALINK, SEARCH} = PostListLocations;

/** What a tap on a post does. What only the user sees, and what was deleted, goes by a tap. */
export function tapOn(post: PostRecord, location?: PostListLocation): 'openPermalink' | 'openThread' | 'remove' | null {
    if (location === SEARCH) {
        return 'openPermalink';
    }
    if (
        (fromAutoResponder(post) || !isSystemMessage(post)) &&
        post.state !== Posts.POST_DELETED &&
        !isPostPendingOrFailed(post)
    ) {
        return location === CHANNEL || location === PERMALINK ? 'openThread' : null;
    }
    return isPostEphemeral(post) ? 'remove' : null;
}

/** System messages have options only for those who may delete them, and what was deleted has none. */
export const hasOptions = (post: PostRecord, canDelete: boolean): boolean =>
    (!isSystemMessage(post) || canDelete) && !post.delete_at && !isPostPendingOrFailed(post) && !isPostEphemeral(post);
