import {ensureLoaded} from '@/actions/loads';
import {receivedPost, withLocalChange} from '@/actions/posts/action_creators';
import {channelPosts} from '@/actions/posts/loading/load_channel_posts';
import {getPostThread, threadPosts} from '@/actions/posts/loading/load_posts';
import {createPost} from '@/actions/posts/send_post';
import {withoutEmpty} from '@/model/drafts';
import type {PostRecord} from '@/model/posts/types';
import {isNotFound} from '@/model/server_error';
import {findUnsentPosts} from '@/store/cleanup/kept_posts';
import {getAllPosts, getPost} from '@/store/selectors/posts/posts';
import type {Thunk} from '@/store/store';
import {rescueReplies, tellUnsent} from './save_draft';

/** Later, the server may have forgotten the post's temporary id, and would create the post twice. */
const RESEND_MS = 30_000;

/** Loads a thread. If it was deleted, its unsent replies return to the channel, even without a stored root post. */
const resumeThread =
    (rootId: string, channelId?: string): Thunk<Promise<void>> =>
    async dispatch => {
        const {error} = await dispatch(getPostThread(rootId));
        if (channelId && isNotFound(error)) {
            dispatch(rescueReplies(channelId, rootId));
        }
    };

/** Sends messages again. Like new ones, each waits for those before it. */
const resend =
    (posts: PostRecord[]): Thunk<Promise<unknown>> =>
    dispatch =>
        Promise.all(posts.map(post => dispatch(createPost(post, [], post.create_at + RESEND_MS))));

/** Tells the user about messages that stay unsent, but only once. */
const report =
    (posts: PostRecord[]): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        // If the app was closed before the server's answer, the server may have the message.
        const loads = posts.map(post => (post.root_id ? threadPosts(post.root_id) : channelPosts(post.channel_id)));
        await Promise.all(loads.map(load => dispatch(ensureLoaded(load))));
        const failed = posts.filter(({id}) => getPost(getState(), id)?.failed);
        dispatch(tellUnsent(failed));
        for (const post of failed) {
            dispatch(receivedPost(withLocalChange(post, {isReported: true})));
        }
    };

/**
 * Continues with unsent messages after the app was started. Sends those of the last 30 seconds again, because the
 * server still recognises the ones that it has received, and tells the user about the others. Loads the threads with
 * unsent replies or drafts, because they may have been deleted in the meantime.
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
    const forgottenUntil = Date.now() - RESEND_MS;
    const isRecent = ({create_at}: PostRecord) => create_at > forgottenUntil;
    await Promise.all([
        dispatch(resend(unsent.filter(isRecent).sort((a, b) => a.create_at - b.create_at))),
        dispatch(report(unsent.filter(post => !post.isReported && !isRecent(post)))),
    ]);
};
