import type {UserRecord} from '@/model/users/types';
import {displayUsername} from '@/model/users/users';
import {Posts} from './constants';
import {isFromWebhook, isSystemMessage} from './posts';
import type {PostRecord} from './types';

const isWrittenByUser = (post: PostRecord): boolean => !post.props?.from_webhook && !isSystemMessage(post);

/** Whether the same user wrote both posts within five minutes. False for webhooks and system messages. */
export const isContinuation = (post: PostRecord, older: PostRecord): boolean =>
    post.user_id === older.user_id &&
    post.create_at - older.create_at <= Posts.POST_COLLAPSE_TIMEOUT &&
    isWrittenByUser(post) &&
    isWrittenByUser(older);

/** Whether a post is a reply in the thread of another one. */
export const isInThreadOf = (post: PostRecord, other?: PostRecord): boolean =>
    other !== undefined && (other.root_id ? other.root_id === post.root_id : other.id === post.root_id);

/**
 * Whether a post is shown without picture and name, because it is a continuation of `older` and not in another thread.
 */
export const areConsecutivePosts = (post?: PostRecord, older?: PostRecord): boolean =>
    post !== undefined &&
    older !== undefined &&
    isContinuation(post, older) &&
    (post.root_id === older.root_id || post.root_id === older.id);

/** The author's name, or "Someone" for an unknown author. Webhooks can set another name if the server allows it. */
export function postUserDisplayName(
    post: PostRecord,
    author: UserRecord | undefined,
    teammateNameDisplay: string,
    enablePostUsernameOverride = false,
): string {
    const name = enablePostUsernameOverride && isFromWebhook(post) && post.props.override_username;
    return name && typeof name === 'string' ? name : displayUsername(author, teammateNameDisplay);
}
