import {isOnline} from '@platform/network';
import {watchReadRequest} from '@/actions/channels/keep_unseen';
import {catchUpWithOtherDevices} from '@/actions/channels/mark_channel_read';
import {runInQueue} from '@/actions/run_in_queue';
import {type AsyncAction, callServer, IF_LOST, withRetry} from '@/actions/server_call';
import {wait} from '@/actions/until_answered';
import type {Client} from '@/client/client';
import type {PostRecord} from '@/model/posts/types';
import {isNetworkError} from '@/model/server_error';
import {getCurrentUserId} from '@/store/selectors/current';
import {isReadInThread} from '@/store/selectors/posts/posts';
import type {RetryPolicy} from '@/utils/retry';
import {getSendQueue, outboxOf, type PendingPost} from './outbox';

const RETRY_DELAY_MS = 1000;

/**
 * The longest time between the first and the last attempt to send a post. The server recognises a repeated post by its
 * temporary id, but may forget that after 30 seconds.
 */
const MAX_RETRY_MS = 15_000;

/** The longest time that a new post waits for a network. Later, it may no longer fit into the conversation. */
const MAX_OFFLINE_MS = 5 * 60_000;

/** Repeats lost requests like `IF_LOST`, but gives a bad network some time to recover. */
const retryUntil = (client: Client, time: number): RetryPolicy => ({
    retries: Number.POSITIVE_INFINITY,
    async pause(failures, error) {
        IF_LOST.pause?.(failures, error);
        await wait(RETRY_DELAY_MS);
        if (client.now() > time) {
            throw error;
        }
    },
});

/** Sends the post, unless it has arrived by an earlier attempt. */
const attempt =
    (post: PendingPost): AsyncAction<PostRecord> =>
    async (dispatch, getState, services) => {
        const {sending} = outboxOf(services);
        const arrived = sending.get(post.id);
        if (arrived) {
            return {data: arrived};
        }
        if (getCurrentUserId(getState()) !== post.user_id) {
            return {error: new Error('The user has signed out.')};
        }
        return dispatch(callServer(client => client.createPost({...post, id: '', create_at: 0}), {report: false}));
    };

/**
 * Sends a post, and repeats lost requests. Without a network, a new post first waits until the server tells when the user
 * last viewed the channel, because `keepUnseen` needs that time. A failed post is sent again without this wait: after 30
 * seconds, the server may not recognise a repeated post.
 */
const send =
    (post: PendingPost, latestTime: number): AsyncAction<PostRecord> =>
    async (dispatch, getState, {client}) => {
        // Sending a failed post again changes only its `update_at`.
        const isNew = post.update_at === post.create_at;
        if (isNew && !isOnline()) {
            const policy = retryUntil(client, client.now() + MAX_OFFLINE_MS);
            const {error} = await dispatch(withRetry(catchUpWithOtherDevices(post.channel_id), policy));
            if (isNetworkError(error)) {
                return {error};
            }
        }
        const endRequest = isReadInThread(getState(), post) ? undefined : dispatch(watchReadRequest(post.channel_id));
        const policy = retryUntil(client, Math.min(client.now() + MAX_RETRY_MS, latestTime));
        return dispatch(withRetry(attempt(post), policy)).finally(endRequest);
    };

/**
 * Sends a post to the server once the earlier ones of its channel or thread are sent or have failed for good. Repeats lost
 * requests. `lastLoss` is the loss in `outboxOf` when the user wrote the post. After `latestTime`, the post isn't sent.
 */
export const sendInOrder = (
    post: PendingPost,
    lastLoss: unknown,
    latestTime = Number.POSITIVE_INFINITY,
): AsyncAction<PostRecord> => {
    const queue = getSendQueue(post);
    return runInQueue(queue, async (dispatch, _getState, services) => {
        const {client} = services;
        const {sending, losses} = outboxOf(services);
        const loss = losses.get(queue);
        if (loss !== lastLoss) {
            // An earlier post was lost while this one waited, and must not arrive after it.
            return {error: loss};
        }
        if (client.now() > latestTime) {
            return {error: new Error('The post has waited too long.')};
        }
        const result = await dispatch(send(post, latestTime));
        if (isNetworkError(result.error) && !sending.get(post.id)) {
            losses.set(queue, result.error);
        }
        return result;
    });
};
