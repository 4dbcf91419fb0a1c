import {getPostThread} from '@/actions/posts/loading/load_posts';
import {getSendQueue} from '@/actions/posts/outbox';
import {keepUnopenedUnread} from '@/actions/posts/restore_unread';
import {createPost} from '@/actions/posts/send_post';
import {withoutEmpty} from '@/model/drafts';
import type {PostRecord} from '@/model/posts/types';
import {isNotFound} from '@/model/server_error';
import {findUnsentPosts} from '@/store/cleanup/kept_posts';
import {getAllPosts, getPost} from '@/store/selectors/posts/posts';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import {rescueReplies} from './save_draft';

/** Later, the server may have forgotten the post's temporary id, and would create the post twice. */
const RESEND_MS = 30_000;

/** Messages that were written within this time may refer to one another, so they must arrive in order. */
const MAX_DISTANCE_MS = 5 * 60_000;

/** Whether an earlier message of the same channel or thread is still unsent. */
const mustWait = (state: GlobalState, post: PostRecord): boolean =>
    findUnsentPosts(getAllPosts(state)).some(
        earlier =>
            getSendQueue(earlier) === getSendQueue(post) &&
            earlier.create_at < post.create_at &&
            earlier.create_at > post.create_at - MAX_DISTANCE_MS,
    );

/** Loads a thread. If it was deleted, its unsent replies return to the channel, even without a stored root post. */
const resumeThread =
    (rootId: string, channelId?: string): Thunk<Promise<void>> =>
    async dispatch => {
        const {error} = await dispatch(getPostThread(rootId));
        if (channelId && isNotFound(error)) {
            dispatch(rescueReplies(channelId, rootId));
        }
    };

/**
 * Continues with unsent messages after the app was started. Sends those of the last 30 seconds again, because the
 * server still recognises the ones that it has received. Those that must wait for an earlier message stay marked as failed.
 * Loads the threads with unsent replies or drafts, because they may have been deleted in the meantime.
 */
export const resumeUnsent = (): Thunk<Promise<void>> => async (dispatch, getState) => {
    const unsent = findUnsentPosts(getAllPosts(getState()));
    const drafted = Object.keys(withoutEmpty(getState().views.thread.drafts));
    const channelIds = new Map(unsent.map(post => [post.root_id, post.channel_id]));
    for (const rootId of new Set([...drafted, ...channelIds.keys()])) {
        if (rootId) {
            dispatch(resumeThread(rootId, channelIds.get(rootId)));
        }
    }
    const recent = unsent.filter(({create_at}) => create_at > Date.now() - RESEND_MS);
    for (const post of recent.toSorted((a, b) => a.create_at - b.create_at)) {
        await dispatch(keepUnopenedUnread(post.channel_id));
        // The user may have sent or removed it in the meantime, or its thread was deleted.
        if (getPost(getState(), post.id)?.failed && !mustWait(getState(), post)) {
            await dispatch(createPost(post));
        }
    }
};
