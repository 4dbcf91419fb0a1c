import type {UserRecord} from '@/model/users/types';
import {displayUsername} from '@/model/users/users';
import {Posts} from './constants';
import {isFromWebhook, isSystemMessage} from './posts';
import type {PostRecord} from './types';

const isUsersOwnWords = (post: PostRecord): boolean => !post.props?.from_webhook && !isSystemMessage(post);

/** Whether one person wrote both posts, one soon after the other. */
const isSameBreath = (post: PostRecord, older: PostRecord): boolean =>
    post.user_id === older.user_id &&
    post.create_at - older.create_at <= Posts.POST_COLLAPSE_TIMEOUT &&
    isUsersOwnWords(post) &&
    isUsersOwnWords(older);

/** A post belongs to its own thread, and to no other. */
export const isInThreadOf = (post: PostRecord, other?: PostRecord): boolean =>
    other !== undefined && (other.root_id ? other.root_id === post.root_id : other.id === post.root_id);

/** Whether a post goes on where the one before it ended, and needs no picture and name of its own. */
export const areConsecutivePosts = (post?: PostRecord, older?: PostRecord): boolean =>
    post !== undefined &&
    older !== undefined &&
    isSameBreath(post, older) &&
    (post.root_id === older.root_id || post.root_id === older.id);

/** What the author is called: integrations may bring a name of their own where the server lets them. */
export function postUserDisplayName(
    post: PostRecord,
    author: UserRecord | undefined,
    teammateNameDisplay: string,
    enablePostUsernameOverride = false,
): string {
    const name = enablePostUsernameOverride && isFromWebhook(post) && post.props.override_username;
    return name && typeof name === 'string' ? name : displayUsername(author, teammateNameDisplay);
}
