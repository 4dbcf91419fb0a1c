import {newMessagesLineRemoved} from '@/actions/channels/channel_view';
import {readVisibleChannel} from '@/actions/channels/mark_channel_read';
import {recountChannel} from '@/actions/channels/recount_channel';
import {newPostsCounted} from '@/actions/channels/update_unread_counts';
import {addRecentUsedEmojisInMessage} from '@/actions/emojis/recent_emojis';
import type {AsyncAction} from '@/actions/server_call';
import {recountTeamOf} from '@/actions/teams/recount_teams';
import type {FileInfoRecord} from '@/model/files/types';
import type {PostRecord} from '@/model/posts/types';
import {type Action, batchActions} from '@/store/actions';
import {getNewMessages, isManuallyUnread} from '@/store/selectors/channels/unread_counts';
import {getCurrentUserId} from '@/store/selectors/current';
import {getPost, isReadInThread} from '@/store/selectors/posts/posts';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import {isCountUncertain} from '@/store/slices/channels/counted_posts';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import {byId} from '@/utils/records';
import {receivedNewPost, receivedPost} from './action_creators';
import {getSendQueue, outboxOf, type PendingPost} from './outbox';
import {handleSendFailure} from './send_failure';
import {sendInOrder} from './send_in_order';

/*
 * This folder holds everything the user does with posts. This file sends a post, which is in the store with a
 * temporary id until the server has accepted it. The folder loading requests posts.
 */

/** A new post as the user wrote it, or a failed post to send again. */
export type NewPost = Pick<PostRecord, 'channel_id' | 'message'> & Partial<PostRecord>;

/** A failed post that is sent again keeps its id and its time, and so its place in the list. */
export function toPending(post: NewPost, userId: string, time: number, files: FileInfoRecord[]): PendingPost {
    const pendingId = post.pending_post_id || `${userId}:${time}`;
    return {
        user_id: userId,
        root_id: '',
        type: '',
        props: {},
        edit_at: 0,
        delete_at: 0,
        create_at: time,
        ...post,
        id: pendingId,
        pending_post_id: pendingId,
        update_at: Math.max(time, (post.update_at ?? 0) + 1),
        failed: undefined,
        isReported: undefined,
        ...(files.length && {file_ids: files.map(byId)}),
    };
}

/** The stored files of a post. None if one is missing: the server's answer usually has them all. */
function getFilesOf(state: GlobalState, {file_ids: ids = []}: NewPost): FileInfoRecord[] {
    const files = ids.flatMap(id => state.entities.files.files.get(id) ?? []);
    return files.length === ids.length ? files : [];
}

const showPending = (state: GlobalState, post: PendingPost, files: FileInfoRecord[]): Action[] => [
    ...(files.length ? [{type: 'RECEIVED_FILES_FOR_POST', postId: post.id, data: files} as const] : []),
    receivedNewPost(post, isCollapsedThreadsEnabled(state)),
    ...(isReadInThread(state, post) || getNewMessages(state, post.channel_id).count
        ? []
        : [newMessagesLineRemoved(post.channel_id)]),
];

/**
 * Returns the actions that put the server's copy of a post in the place of the pending one, and count it. Both the event
 * of the post and the answer to its request do this: either can come first, or get lost.
 */
export const showSent = (state: GlobalState, post: PostRecord): Action[] => [
    receivedPost(post),
    // The pending post is gone if this runs for the second time, or the user has removed it.
    ...(getPost(state, post.pending_post_id ?? '') ? [] : [receivedNewPost(post, isCollapsedThreadsEnabled(state))]),
    ...newPostsCounted(state, post.channel_id, [{post, isRead: true}]),
    {type: 'RECEIVED_FILES_FOR_POST', postId: post.id, data: post.metadata?.files ?? getFilesOf(state, post)},
];

/**
 * Shows the post at once, sends it after the earlier ones of its channel or thread, and replaces it by the server's
 * copy. Leaves failures to the caller.
 */
export const sendPost =
    (post: PendingPost, files: FileInfoRecord[], latestTime?: number): AsyncAction<PostRecord> =>
    async (dispatch, getState, services) => {
        const {sending, losses} = outboxOf(services);
        const lastLoss = losses.get(getSendQueue(post));
        sending.set(post.id, undefined);
        const isReply = isReadInThread(getState(), post);
        const endsMark = !isReply && isManuallyUnread(getState(), post.channel_id);
        dispatch(batchActions(showPending(getState(), post, files), 'BATCH_CREATE_POST_INIT'));
        // Lets the screen show the post first: on a phone, starting the request takes as long as a frame.
        await new Promise(resolve => setTimeout(resolve));

        const answer = await dispatch(sendInOrder(post, lastLoss, latestTime));
        const sent = answer.data ?? sending.get(post.id);
        sending.delete(post.id);
        if (!sent || getCurrentUserId(getState()) !== post.user_id) {
            return answer;
        }
        const state = getState();
        const records = showSent(state, sent);
        if (endsMark) {
            records.push({type: 'REMOVE_MANUALLY_UNREAD', data: {channelId: sent.channel_id}});
        }
        dispatch(batchActions(records, 'BATCH_CREATE_POST'));
        dispatch(readVisibleChannel());
        dispatch(recountTeamOf(sent.channel_id));
        if (isCountUncertain(state.entities.channels, sent)) {
            dispatch(recountChannel(sent.channel_id));
        }
        return {data: sent};
    };

/**
 * Shows a post at once, and sends it. The result is true if it was sent or is being sent already, and false if it
 * failed. A failed post stays in the list, or returns to the composer if the server would refuse it again. After
 * `latestTime`, the post counts as failed without another attempt.
 */
export const createPost =
    (post: NewPost, uploadedFiles: FileInfoRecord[] = [], latestTime?: number): Thunk<Promise<{data: boolean}>> =>
    async (dispatch, getState, services) => {
        const {sending, takeTime} = outboxOf(services);
        if (sending.has(post.pending_post_id ?? '')) {
            return {data: true};
        }
        const files = uploadedFiles.length ? uploadedFiles : getFilesOf(getState(), post);
        const pending = toPending(post, getCurrentUserId(getState()), takeTime(), files);
        const {error} = await dispatch(sendPost(pending, files, latestTime));
        if (error) {
            dispatch(handleSendFailure(pending, error));
            return {data: false};
        }
        dispatch(addRecentUsedEmojisInMessage(post.message));
        return {data: true};
    };
