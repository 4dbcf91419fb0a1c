import type {ChannelRecord} from '@/model/channels/types';
import {areConsecutivePosts, isInThreadOf} from '@/model/posts/authorship';
import {type PostListLocation, PostListLocations, Posts} from '@/model/posts/constants';
import {isPostEphemeral, isSystemMessage} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import {Preferences} from '@/model/settings/preferences';
import type {StoredThread} from '@/model/threads';
import {isGuest} from '@/model/users/users';
import {appsEnabled} from '@/store/selectors/apps';
import {canManageChannelMembers} from '@/store/selectors/channels/channel_permissions';
import {getMyChannelMember, getStoredChannel} from '@/store/selectors/channels/channels';
import {getConfig} from '@/store/selectors/config';
import {getCurrentUser} from '@/store/selectors/current';
import {getAuthorName} from '@/store/selectors/posts/author_name';
import {
    getPost,
    isPostFlagged,
    isRootPost,
    makeGetCommentCountForPost,
    makeIsPostCommentMention,
    postHasReactions,
} from '@/store/selectors/posts/posts';
import {getMyPreferences, isCollapsedThreadsEnabled, usesMilitaryTime} from '@/store/selectors/settings/preferences';
import {getCurrentUserTimezone} from '@/store/selectors/settings/timezone';
import {getThread} from '@/store/selectors/threads';
import {isCustomStatusEnabled} from '@/store/selectors/users/custom_status';
import {makeGetMentionKeysForPost} from '@/store/selectors/users/mention_keys';
import {getUser} from '@/store/selectors/users/users';
import type {GlobalState} from '@/store/state';

export interface PostPlace {
    /** The next older post, which is the one above in the list. */
    previousPostId?: string;
    location?: PostListLocation;
}

export type PostRow = ReturnType<typeof getPostRow>;

const NO_CHANNEL: Partial<ChannelRecord> = {};

const getMentionKeys = makeGetMentionKeysForPost();
const getReplyCount = makeGetCommentCountForPost();
const isCommentMention = makeIsPostCommentMention();

const isNonEmptyArray = (list: unknown): boolean => Array.isArray(list) && list.length > 0;

/** The author of the root post. Undefined if the post above belongs to the same thread. */
function getRootPostAuthor(state: GlobalState, post: PostRecord, {previousPostId}: PostPlace): string | undefined {
    const root = post.root_id && previousPostId && !isSystemMessage(post) ? getPost(state, post.root_id) : undefined;
    return root?.user_id && !isInThreadOf(post, getPost(state, previousPostId ?? ''))
        ? getAuthorName(state, root)
        : undefined;
}

/** The thread for the footer below a root post. A thread without replies has a footer only if the user follows it. */
function getThreadToShow(state: GlobalState, post: PostRecord, {location}: PostPlace): StoredThread | undefined {
    if (location === PostListLocations.THREAD || post.state === Posts.POST_DELETED) {
        return undefined;
    }
    const thread = getThread(state, post.id, true);
    return thread && (thread.is_following || thread.participants?.length) ? thread : undefined;
}

/**
 * Whether the post is a reply that the user is notified of, by the notification settings for replies. Always false in a
 * thread, which doesn't mark these replies.
 */
function notifiesOfReply(state: GlobalState, post: PostRecord, {location}: PostPlace): boolean {
    const {COMMENTS_ANY, COMMENTS_ROOT} = Preferences;
    const setting = getCurrentUser(state)?.notify_props?.comments;
    return (
        Boolean(post.root_id) &&
        location !== PostListLocations.THREAD &&
        [COMMENTS_ANY, COMMENTS_ROOT].includes(setting as never) &&
        isCommentMention(state, post.id, post.root_id)
    );
}

const offersToAddMembers = (state: GlobalState, post: PostRecord): boolean =>
    isPostEphemeral(post) &&
    Boolean(post.props?.add_channel_member) &&
    ['O', 'P'].includes(getStoredChannel(state, post.channel_id)?.type ?? '') &&
    canManageChannelMembers(state, post.channel_id);

/** Whether the post announces a voice call. It has no text. */
export const isCallPost = (post: PostRecord): boolean =>
    post.type === 'custom_calls' && post.state !== Posts.POST_DELETED;

/**
 * Selects everything that a row shows in addition to the post. A single selector for the whole row keeps long lists
 * fast.
 */
export function getPostRow(state: GlobalState, post: PostRecord, place: PostPlace) {
    const author = getUser(state, post.user_id);
    const config = getConfig(state);
    const areThreadsCollapsed = isCollapsedThreadsEnabled(state);
    const hasReplies = isRootPost(state, post.id);
    return {
        isConsecutive:
            areConsecutivePosts(post, getPost(state, place.previousPostId ?? '')) && !author?.is_bot && !hasReplies,
        isSaved: isPostFlagged(post.id, getMyPreferences(state)),
        rootPostAuthor: getRootPostAuthor(state, post, place),

        authorName: getAuthorName(state, post),
        isBot: author?.is_bot === true,
        isGuest: isGuest(author?.roles ?? ''),
        hasStatus: Boolean(author?.props?.customStatus) && isCustomStatusEnabled(state),
        canOverrideIcon: config.EnablePostIconOverride === 'true',

        isMilitaryTime: usesMilitaryTime(state),
        timezone: getCurrentUserTimezone(state),

        isCall: isCallPost(post),
        offersToAddMembers: offersToAddMembers(state, post),
        hasEmbed:
            isNonEmptyArray(post.metadata?.embeds) ||
            isNonEmptyArray(post.props?.attachments) ||
            (appsEnabled(state) && isNonEmptyArray(post.props?.app_bindings)),
        hasReactions: postHasReactions(state, post.id),
        isReplyMention: notifiesOfReply(state, post, place),
        mentionKeys: getMentionKeys(
            state,
            getStoredChannel(state, post.channel_id) ?? NO_CHANNEL,
            post.id === post.pending_post_id,
            Boolean(post.props?.mentionHighlightDisabled),
        ),

        thread: areThreadsCollapsed ? getThreadToShow(state, post, place) : undefined,
        replyCount: hasReplies ? getReplyCount(state, post) : 0,
        // A saved post may be in a channel that the user has left.
        hasReplyButton:
            !areThreadsCollapsed &&
            place.location !== PostListLocations.THREAD &&
            getMyChannelMember(state, post.channel_id) !== undefined,
    };
}
