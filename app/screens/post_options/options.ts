/*
 * Defines the menu of a post as data: each entry tells when it is shown, how it is labelled, what
 * it does and at which moment of the sheet's closing. The decisions depend only on the `PostFacts`
 * passed in, so `isShown` and `label` need no access to the store. `run` gets the post itself and
 * returns a thunk, which the caller has to dispatch. Quick reactions aren't an entry of the list
 * and have their own condition, `canReactQuickly`.
 */
import {copyText} from '@platform/clipboard';
import {letTypeAhead} from '@platform/typed_ahead';
import {setUnreadPost} from '@/actions/posts/mark_post_unread';
import {pinPost, unpinPost} from '@/actions/posts/pin_post';
import {flagPost, unflagPost} from '@/actions/posts/save_post';
import {setThreadFollow} from '@/actions/threads/follow_thread';
import type {GlyphName} from '@/components/icons/icon_glyphs';
import type {MessageId} from '@/i18n/messages';
import {MAX_ALLOWED_REACTIONS} from '@/model/emojis/reactions';
import {goToThread} from '@/model/events';
import type {PostListLocation} from '@/model/posts/constants';
import type {PostRecord} from '@/model/posts/types';
import {showModal} from '@/navigation/helpers';
import type {Question} from '@/services';
import {getPostUrl} from '@/store/selectors/channels/channels';
import {getCurrentUserId} from '@/store/selectors/current';
import type {Thunk} from '@/store/store';
import {deletePostOptimistically} from './delete_post';
import type {PostFacts} from './post_facts';

/**
 * The location is the list in which the menu was opened. Only `markUnread` uses it, and the other
 * actions ignore it.
 */
type PostAction = (post: PostRecord, location?: PostListLocation) => Thunk<unknown>;

export interface PostOption {
    id: string;
    icon: GlyphName;
    /**
     * A function where the wording depends on the post, otherwise a fixed message.
     */
    label: MessageId | ((facts: PostFacts) => MessageId);
    isDestructive?: boolean;
    isShown: (facts: PostFacts) => boolean;
    /** Asked before the option runs. If the user declines, the sheet stays open. */
    question?: Question;
    /**
     * When the option runs, relative to the exit animation of the sheet. With `copy`, the sheet closes once the browser has
     * copied, and shows a check mark meanwhile.
     */
    when: 'before closing' | 'while closing' | 'after closing' | 'copy';
    run: PostAction;
}

/**
 * Takes the new state, not the current one: `follow(true)` starts following. The user's id is read
 * when the thunk runs.
 */
const follow =
    (isFollowing: boolean): PostAction =>
    ({id}) =>
    (dispatch, getState) =>
        dispatch(setThreadFollow(getCurrentUserId(getState()), id, isFollowing));

/** The rows in the menu of a post, in their order. */
export const POST_OPTIONS: readonly PostOption[] = [
    {
        id: 'reply',
        icon: 'reply-outline',
        label: 'mobile.post_info.reply',
        // In the list of a thread the option is left out, even if the user may reply.
        isShown: ({isInThread, isMember, isLocked, canReply, isSystem}) =>
            !isInThread && isMember && !isLocked && canReply && !isSystem,
        when: 'after closing',
        run: post => () => goToThread(post),
    },
    {
        id: 'follow',
        icon: 'message-plus-outline',
        // Speaks of a thread once somebody takes part in it, and of a message before that.
        label: ({hasParticipants}) => (hasParticipants ? 'threads.followThread' : 'threads.followMessage'),
        // Together with `unfollow`, this shows exactly one of the two if `hasThread` is set, and
        // neither otherwise.
        isShown: ({hasThread, isFollowing}) => hasThread && !isFollowing,
        when: 'before closing',
        run: follow(true),
    },
    {
        id: 'unfollow',
        icon: 'message-minus-outline',
        label: ({hasParticipants}) => (hasParticipants ? 'threads.unfollowThread' : 'threads.unfollowMessage'),
        isShown: ({hasThread, isFollowing}) => hasThread && isFollowing,
        when: 'before closing',
        run: follow(false),
    },
    {
        id: 'markUnread',
        icon: 'mark-as-unread',
        label: 'mobile.post_info.mark_unread',
        // Tests `isArchived` instead of `isLocked`, so a read-only channel keeps this option while
        // an archived one loses it.
        isShown: ({isSystem, isMember, isArchived}) => !isSystem && isMember && !isArchived,
        when: 'while closing',
        run:
            ({id}, location) =>
            (dispatch, getState) =>
                dispatch(setUnreadPost(getCurrentUserId(getState()), id, location)),
    },
    {
        id: 'copyLink',
        icon: 'link-variant',
        label: 'get_post_link_modal.title',
        isShown: ({isSystem}) => !isSystem,
        when: 'copy',
        // The result of `copyText` is returned, so that whoever dispatches the thunk can wait for
        // the copying, as `copy` requires.
        run: post => (_dispatch, getState) => copyText(getPostUrl(getState(), post)),
    },
    {
        id: 'save',
        icon: 'bookmark-outline',
        label: 'mobile.post_info.flag',
        // Membership isn't required: a post can be saved, or removed from the saved ones, after
        // the user has left its channel.
        isShown: ({isSystem, isSaved}) => !isSystem && !isSaved,
        when: 'while closing',
        run: ({id}) => flagPost(id),
    },
    {
        id: 'unsave',
        icon: 'bookmark-outline',
        label: 'mobile.post_info.unflag',
        isShown: ({isSystem, isSaved}) => !isSystem && isSaved,
        when: 'while closing',
        run: ({id}) => unflagPost(id),
    },
    {
        id: 'copyText',
        icon: 'content-copy',
        label: 'mobile.post_info.copy_text',
        // Besides a text, this needs `canCopy`, which is false if the managed configuration
        // protects against copying. Copying the link doesn't depend on it.
        isShown: ({isSystem, hasText, canCopy}) => !isSystem && hasText && canCopy,
        when: 'copy',
        run:
            ({message}) =>
            () =>
                copyText(message),
    },
    {
        id: 'pin',
        icon: 'pin-outline',
        label: 'mobile.post_info.pin',
        // Pinning changes the channel for everybody, so it needs membership and a channel that
        // isn't locked. `unpin` has the same conditions with `isPinned` reversed, so the two never
        // appear together.
        isShown: ({isSystem, isMember, isLocked, isPinned}) => !isSystem && isMember && !isLocked && !isPinned,
        when: 'while closing',
        run: ({id}) => pinPost(id),
    },
    {
        id: 'unpin',
        icon: 'pin-outline',
        label: 'mobile.post_info.unpin',
        isShown: ({isSystem, isMember, isLocked, isPinned}) => !isSystem && isMember && !isLocked && isPinned,
        when: 'while closing',
        run: ({id}) => unpinPost(id),
    },
    {
        id: 'edit',
        icon: 'pencil-outline',
        label: 'post_info.edit',
        // There is no test for system messages here: `canEdit` has to be false for them.
        isShown: ({isLocked, canEdit}) => !isLocked && canEdit,
        when: 'after closing',
        // Runs after the sheet has closed, so that the modal doesn't open during the exit
        // animation.
        run: post => () => {
            letTypeAhead();
            showModal(
                'EditPost',
                {id: 'mobile.edit_post.title'},
                {post},
                {topBar: {leftButtons: [{id: 'close-edit-post', icon: 'close', testID: 'close.edit_post.button'}]}},
            );
        },
    },
    {
        id: 'delete',
        icon: 'trash-can-outline',
        label: 'post_info.del',
        isDestructive: true,
        // System messages are not excluded, so a user with the permission can delete them. A post
        // that is already deleted has no such option, although it may still be listed.
        isShown: ({isLocked, isDeleted, canDelete}) => !isLocked && !isDeleted && canDelete,
        question: {
            title: 'mobile.post.delete_title',
            text: 'mobile.post.delete_question',
            accept: 'post_info.del',
            decline: 'mobile.post.cancel',
            isDestructive: true,
        },
        when: 'after closing',
        run: deletePostOptimistically,
    },
];

/** Whether the sheet may show emoji for a quick reaction. */
export const canReactQuickly = ({isSystem, canReact, emojiCount}: PostFacts): boolean =>
    !isSystem && canReact && emojiCount < MAX_ALLOWED_REACTIONS;
