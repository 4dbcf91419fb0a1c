import {currentAppState} from '@platform/app_state';
import {returnToDraft, tellUnsent} from '@/actions/drafts/save_draft';
import {forceLogoutIfNecessary} from '@/actions/session/expired_session';
import {Posts} from '@/model/posts/constants';
import type {PostRecord} from '@/model/posts/types';
import {serverErrorId} from '@/model/server_error';
import type {Message} from '@/services';
import {type Action, batchActions} from '@/store/actions';
import {getMyChannelMember} from '@/store/selectors/channels/channels';
import {getCurrentChannelId, getCurrentUserId} from '@/store/selectors/current';
import {getPost, isPostSelected, isReadInThread} from '@/store/selectors/posts/posts';
import {getViewingGlobalThreads} from '@/store/selectors/threads';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import {postRemoved, receivedPost, withLocalChange} from './action_creators';
import type {PendingPost} from './outbox';

/** The error of a reply to a deleted post. */
const THREAD_DELETED = 'api.post.create_post.root_id.app_error';

/** Messages for errors with which the server would also refuse a second attempt. */
const FINAL_ERRORS = new Map<string, Message>([
    [THREAD_DELETED, {title: 'mobile.post.failed_title', text: 'threads.deleted'}],
    [
        'api.post.create_post.town_square_read_only',
        {title: 'mobile.post.failed_title', text: 'mobile.create_post.read_only'},
    ],
]);

/** The error of a post that a plugin of the server has handled itself. The post vanishes without a message. */
const DISMISSED = 'plugin.message_will_be_posted.dismiss_post';

/** Whether the post is in the open channel or thread. Menus and other screens that cover it don't count. */
const isInOpenList = (state: GlobalState, post: PostRecord): boolean =>
    isPostSelected(state, post.root_id) ||
    (!isReadInThread(state, post) && post.channel_id === getCurrentChannelId(state) && !getViewingGlobalThreads(state));

/**
 * Marks the post as failed, so that the user can send it again. If its channel or thread is no longer open, or the app is
 * hidden, also shows an alert. A post that the server would refuse again moves back into the composer, and the user sees
 * the reason.
 */
export const handleSendFailure =
    (post: PendingPost, error: unknown): Thunk =>
    (dispatch, getState, {events, tell}) => {
        if (getCurrentUserId(getState()) !== post.user_id) {
            return;
        }
        const errorId = serverErrorId(error);
        const refusal = FINAL_ERRORS.get(errorId);
        const isDismissed = errorId === DISMISSED;
        const shown = getPost(getState(), post.id);
        const root = getPost(getState(), post.root_id);
        // A thread without a stored root post still exists if the user has lost the channel.
        const isMember = getMyChannelMember(getState(), post.channel_id) !== undefined;
        const isThreadDeleted =
            errorId === THREAD_DELETED ||
            (post.root_id !== '' && (root ? root.state === Posts.POST_DELETED : isMember));
        const isKept = shown !== undefined && !isThreadDeleted && !refusal && !isDismissed;
        // A hidden app may open another channel when the user returns, for example from a notification.
        if (isKept && isInOpenList(getState(), post) && currentAppState() === 'active') {
            events.emit('post_failed');
        } else if (isKept) {
            dispatch(tellUnsent([post]));
        } else if (!isDismissed) {
            dispatch(returnToDraft(post, isThreadDeleted));
            tell(refusal ?? 'mobile.post.failed_title');
        }
        const records: Action[] = [
            {type: 'CREATE_POST_FAILURE', error},
            isKept ? receivedPost(withLocalChange(shown, {failed: true})) : postRemoved(post),
        ];
        dispatch(batchActions(records, 'BATCH_CREATE_POST_FAILED'));
        dispatch(forceLogoutIfNecessary(error));
    };
