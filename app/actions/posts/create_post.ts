import {isCounted, readRecords, seenPostRecords, viewedRecords} from '@/actions/channels/reading_records';
import {addRecentUsedEmojisInMessage} from '@/actions/emojis/recent_emojis';
import {type AsyncAction, quietCall, reportFailure} from '@/actions/frame';
import type {FileInfoRecord} from '@/model/files/types';
import {partsOf} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import {ServerRequestError} from '@/model/server_error';
import {perServices} from '@/services';
import {type Action, type ActionOf, batchActions} from '@/store/actions';
import {getCurrentUserId} from '@/store/selectors/current';
import {getAllPosts, getPost} from '@/store/selectors/posts';
import {isCollapsedThreadsEnabled} from '@/store/selectors/preferences';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import {byId} from '@/utils/records';
import {postRemoved, receivedNewPost, receivedPost, revised} from './post_records';

/** What the user wrote, or a post that could not be sent before. */
export type NewPost = Pick<PostRecord, 'channel_id' | 'message'> & Partial<PostRecord>;

/** A post that goes by an id of this device's until the server gives it one. */
type PendingPost = PostRecord & {pending_post_id: string};

/** Refusals that no second try can change. */
const REFUSALS = [
    'api.post.create_post.root_id.app_error',
    'api.post.create_post.town_square_read_only',
    'plugin.message_will_be_posted.dismiss_post',
];

const isRefusal = (error: unknown): boolean =>
    error instanceof ServerRequestError && REFUSALS.includes(error.server_error_id ?? '');

/**
 * What is on its way. The store does not tell: after a start it may hold posts that were being sent when the app ended,
 * and that nobody sends any more.
 */
const outboxOf = perServices(() => {
    let lastTime = 0;
    return {
        /** Pending ids, and what the server has told of the posts before it answered. */
        sending: new Map<string, PostRecord | undefined>(),
        /** Pending ids of posts that the server has yet to tell of. */
        answered: new Set<string>(),
        /** The present, or just after it for the second of two posts: the time makes their ids. */
        takeTime() {
            lastTime = Math.max(Date.now(), lastTime + 1);
            return lastTime;
        },
    };
});

function toPending(post: NewPost, userId: string, time: number, files: FileInfoRecord[]): PendingPost {
    return {
        user_id: userId,
        root_id: '',
        type: '',
        props: {},
        edit_at: 0,
        delete_at: 0,
        ...post,
        id: '',
        pending_post_id: post.pending_post_id || `${userId}:${time}`,
        create_at: time,
        update_at: time,
        ownPost: true,
        ...(files.length && {file_ids: files.map(byId)}),
    };
}

/** A post that is sent again leaves its old place among the channel's posts for the newest. */
function showPending(state: GlobalState, post: PendingPost, files: FileInfoRecord[]): Action[] {
    const postId = post.pending_post_id;
    const failed = getPost(state, postId);
    return [
        ...(failed ? [postRemoved(failed)] : []),
        ...(files.length ? [{type: 'RECEIVED_FILES_FOR_POST', postId, data: files} as const] : []),
        receivedNewPost({...post, id: postId}, isCollapsedThreadsEnabled(state)),
    ];
}

/**
 * Takes the server's event of a post that this device sends, as the answer may get lost. Gives the records that count the
 * post, unless the answer has done so; undefined for other posts.
 */
export const noteSent =
    (post: PostRecord): Thunk<Action[] | undefined> =>
    (_dispatch, getState, services) => {
        const {sending, answered} = outboxOf(services);
        const {pending_post_id: pendingId = '', channel_id, root_id} = post;
        if (!sending.has(pendingId)) {
            return answered.delete(pendingId) ? [] : undefined;
        }
        sending.set(pendingId, post);
        return isCounted(getState(), post) ? [] : seenPostRecords(channel_id, !root_id);
    };

/** Shows the post at once, and then the server's in its place. What becomes of one that fails is up to the caller. */
const send =
    (post: PendingPost, files: FileInfoRecord[]): AsyncAction<PostRecord> =>
    async (dispatch, getState, services) => {
        const {pending_post_id: pendingId, channel_id: channelId} = post;
        const {sending, answered} = outboxOf(services);
        sending.set(pendingId, undefined);
        dispatch(batchActions(showPending(getState(), post, files), 'BATCH_CREATE_POST_INIT'));
        const answer = await dispatch(quietCall(client => client.createPost({...post, create_at: 0})));
        const told = sending.get(pendingId);
        const sent = answer.data ?? told;
        sending.delete(pendingId);
        if (sent) {
            if (!told) {
                answered.add(pendingId);
            }
            const state = getState();
            const own = {...sent, ownPost: true};
            const data = files.length ? files : (sent.metadata?.files ?? []);
            const actions: Action[] = [
                receivedPost(own),
                // Deleted here when it was on its way already, it shows like any other that the channel has.
                ...(getPost(state, pendingId) ? [] : [receivedNewPost(own, isCollapsedThreadsEnabled(state))]),
                // Its event may not come. What was unread before it, the server takes for read.
                ...(told || isCounted(state, sent)
                    ? []
                    : [
                          ...viewedRecords(state, channelId),
                          ...readRecords(state, channelId),
                          ...seenPostRecords(channelId, !sent.root_id),
                      ]),
                {type: 'RECEIVED_FILES_FOR_POST', postId: sent.id, data},
            ];
            dispatch(batchActions(actions, 'BATCH_CREATE_POST'));
        }
        return sent ? {data: sent} : answer;
    };

/** The files of a post that is sent again; none if the store has lost one, so that the server's answer tells them. */
function getFilesOf(state: GlobalState, {file_ids: ids = []}: NewPost): FileInfoRecord[] {
    const files = ids.flatMap(id => state.entities.files.files.get(id) ?? []);
    return files.length === ids.length ? files : [];
}

/** Gives whether the post was sent, or is being sent already. One that fails stays, to be tried again. */
export const createPost =
    (post: NewPost, given: FileInfoRecord[] = []): Thunk<Promise<{data: boolean}>> =>
    async (dispatch, getState, services) => {
        const {sending, takeTime} = outboxOf(services);
        if (sending.has(post.pending_post_id ?? '')) {
            return {data: true};
        }
        const state = getState();
        const files = given.length ? given : getFilesOf(state, post);
        const pending = toPending(post, getCurrentUserId(state), takeTime(), files);
        const {error} = await dispatch(send(pending, files));
        if (!error) {
            dispatch(addRecentUsedEmojisInMessage(post.message));
            return {data: true};
        }
        const shown = getPost(getState(), pending.pending_post_id);
        // No longer shown, the post came with the server's event though the answer got lost.
        const outcome =
            shown && !isRefusal(error)
                ? receivedPost(revised(shown, {failed: true}))
                : postRemoved({...pending, id: pending.pending_post_id});
        dispatch(batchActions([{type: 'CREATE_POST_FAILURE', error}, outcome], 'BATCH_CREATE_POST_FAILED'));
        return {data: false};
    };

/** Gives the post as it was sent. One that fails is gone. */
export const createPostImmediately =
    (post: NewPost, files: FileInfoRecord[] = []): AsyncAction<PostRecord> =>
    async (dispatch, getState, services) => {
        const fresh = {...post, pending_post_id: undefined};
        const pending = toPending(fresh, getCurrentUserId(getState()), outboxOf(services).takeTime(), files);
        const {error} = await dispatch(send(pending, files));
        if (!error) {
            return {data: pending};
        }
        dispatch(postRemoved({...pending, id: pending.pending_post_id}));
        return dispatch(reportFailure(error, {onFailure: 'CREATE_POST_FAILURE'}));
    };

/** Takes a post out of the store. The server is not asked. */
export const removePost =
    (post: PostRecord): Thunk =>
    (dispatch, getState) => {
        for (const part of partsOf(getAllPosts(getState()), post)) {
            dispatch(postRemoved(part));
            if (part.is_pinned) {
                dispatch({type: 'DECREMENT_PINNED_POST_COUNT', id: part.channel_id});
            }
        }
    };

export const resetCreatePostRequest = (): ActionOf<'CREATE_POST_RESET_REQUEST'> => ({
    type: 'CREATE_POST_RESET_REQUEST',
});
