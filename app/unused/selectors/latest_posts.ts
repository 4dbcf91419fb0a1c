import {isPostEphemeral, isPostOwner, isPostPendingOrFailed, isSystemMessage} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import {Preferences} from '@/model/settings/preferences';
import {getCurrentChannelId, getCurrentUserId} from '@/store/selectors/current';
import {getPost, getPostIdsInChannel} from '@/store/selectors/posts/posts';
import {get} from '@/store/selectors/settings/preferences';
import type {GlobalState} from '@/store/state';

/** The newest post of a channel that passes a test. Pending and failed posts are included. */
function findLatest(state: GlobalState, channelId: string, test: (post: PostRecord) => boolean) {
    for (const id of getPostIdsInChannel(state, channelId) ?? []) {
        const post = getPost(state, id);
        if (post && test(post)) {
            return post;
        }
    }
    return undefined;
}

/**
 * The id of the newest post in a channel, which may be pending or failed. Empty if the newest posts are not loaded.
 * Skips system messages if the user hides join and leave messages.
 */
export function getMostRecentPostIdInChannel(state: GlobalState, channelId: string): string | undefined {
    const {CATEGORY_ADVANCED_SETTINGS, ADVANCED_FILTER_JOIN_LEAVE} = Preferences;
    const showSystem = get(state, CATEGORY_ADVANCED_SETTINGS, ADVANCED_FILTER_JOIN_LEAVE, 'true') === 'true';
    return getPostIdsInChannel(state, channelId)
        ? findLatest(state, channelId, post => showSystem || !isSystemMessage(post))?.id
        : '';
}

const isReplyable = (post: PostRecord): boolean => !isSystemMessage(post) && !isPostEphemeral(post);

/**
 * The id of the newest post in the current channel that is not deleted, ephemeral or a system message. It may be
 * pending or failed. Empty if there is none.
 */
export const getLatestReplyablePostId = (state: GlobalState): string =>
    findLatest(state, getCurrentChannelId(state), isReplyable)?.id ?? '';

/**
 * The user's newest sent message in the current channel or, with `rootId`, in that thread. The caller has to check
 * whether it may be edited.
 */
export function getCurrentUsersLatestPost(state: GlobalState, rootId?: string): PostRecord | null | undefined {
    const channelId = getCurrentChannelId(state);
    const isOwn = (post: PostRecord) =>
        isPostOwner(getCurrentUserId(state), post) &&
        isReplyable(post) &&
        !post.props?.from_webhook &&
        !isPostPendingOrFailed(post) &&
        (!rootId || post.root_id === rootId || post.id === rootId);
    return getPostIdsInChannel(state, channelId) ? findLatest(state, channelId, isOwn) : null;
}
