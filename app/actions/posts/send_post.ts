import {recountChannel} from '@/actions/channels/load_channel';
import {newPostsCounted} from '@/actions/channels/update_unread_counts';
import {returnToDraft} from '@/actions/drafts/save_draft';
import {addRecentUsedEmojisInMessage} from '@/actions/emojis/recent_emojis';
import {runInQueue} from '@/actions/run_in_queue';
import {type AsyncAction, callServer, IF_LOST, withRetry} from '@/actions/server_call';
import {forceLogoutIfNecessary} from '@/actions/session/expired_session';
import {recountTeamOf} from '@/actions/teams/recount_teams';
import {wait} from '@/actions/until_answered';
import type {Client} from '@/client/client';
import type {FileInfoRecord} from '@/model/files/types';
import {Posts} from '@/model/posts/constants';
import type {PostRecord} from '@/model/posts/types';
import {isNetworkError, serverErrorId} from '@/model/server_error';
import type {Message} from '@/services';
import {type Action, batchActions} from '@/store/actions';
import {getChannelNameWithTeam, getMyChannelMember} from '@/store/selectors/channels/channels';
import {isManuallyUnread} from '@/store/selectors/channels/unread_counts';
import {getCurrentChannelId, getCurrentUserId} from '@/store/selectors/current';
import {getPost, isPostSelected, isReadInThread} from '@/store/selectors/posts/posts';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import {getViewingGlobalThreads} from '@/store/selectors/threads';
import {isCountUncertain} from '@/store/slices/channels/counted_posts';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import {byId} from '@/utils/records';
import type {RetryPolicy} from '@/utils/retry';
import {postRemoved, receivedNewPost, receivedPost, withLocalChange} from './action_creators';
import {getSendQueue, outboxOf} from './outbox';
import {watchReadRequest} from './restore_unread';

/*
 * This folder holds everything the user does with posts. This file sends a post, which is in the store with a
 * temporary id until the server has accepted it. The folder loading requests posts.
 */

/** A new post as the user wrote it, or a failed post to send again. */
export type NewPost = Pick<PostRecord, 'channel_id' | 'message'> & Partial<PostRecord>;

/** A post with a temporary id, until the server gives it one. */
type PendingPost = PostRecord & {pending_post_id: string};

/** The error of a reply to a deleted post. */
const THREAD_DELETED = 'api.post.create_post.root_id.app_error';

/** Errors after which sending the post again would fail, too, and what the user is told. */
const FINAL_ERRORS = new Map<string, Message>([
    [THREAD_DELETED, {title: 'mobile.post.failed_title', text: 'threads.deleted'}],
    [
        'api.post.create_post.town_square_read_only',
        {title: 'mobile.post.failed_title', text: 'mobile.create_post.read_only'},
    ],
]);

/** The error of a post that a plugin of the server has handled itself. The post vanishes without a message. */
const DISMISSED = 'plugin.message_will_be_posted.dismiss_post';

/** Matches the part of a thread's first line by which the user recognises the thread. */
const BEGINNING = /^.{0,100}/u;

const RETRY_DELAY_MS = 1000;

/**
 * The longest time between the first and the last attempt to send a post. The server recognises a repeated post by its
 * temporary id, but may forget that after 30 seconds.
 */
const MAX_RETRY_MS = 15_000;

/** Repeats lost requests like `IF_LOST`, but gives a bad network some time to recover. */
function retryForAWhile(client: Client): RetryPolicy {
    const begun = client.now();
    return {
        async pause(failures, error) {
            IF_LOST.pause?.(failures, error);
            await wait(RETRY_DELAY_MS);
            if (client.now() - begun > MAX_RETRY_MS) {
                throw error;
            }
        },
    };
}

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
        ...(files.length && {file_ids: files.map(byId)}),
    };
}

/**
 * The files of a post that is sent again. None if one is no longer stored: then the answer of the server has them all.
 */
function getFilesOf(state: GlobalState, {file_ids: ids = []}: NewPost): FileInfoRecord[] {
    const files = ids.flatMap(id => state.entities.files.files.get(id) ?? []);
    return files.length === ids.length ? files : [];
}

const showPending = (state: GlobalState, post: PendingPost, files: FileInfoRecord[]): Action[] => [
    ...(files.length ? [{type: 'RECEIVED_FILES_FOR_POST', postId: post.id, data: files} as const] : []),
    // Without a connection, or when writing a reply, the user may not have seen all posts of the channel.
    receivedNewPost(
        {...post, ownPost: state.websocket.connected && !isReadInThread(state, post)},
        isCollapsedThreadsEnabled(state),
    ),
];

/** Replaces the pending post by that of the server. */
function showSent(state: GlobalState, pendingId: string, post: PostRecord, files: FileInfoRecord[]): Action[] {
    return [
        receivedPost(post),
        // The user may have removed the pending post before it was sent.
        ...(getPost(state, pendingId) ? [] : [receivedNewPost(post, isCollapsedThreadsEnabled(state))]),
        ...newPostsCounted(state, post.channel_id, [{post, isRead: true}]),
        {
            type: 'RECEIVED_FILES_FOR_POST',
            postId: post.id,
            data: files.length ? files.map(file => ({...file, post_id: post.id})) : (post.metadata?.files ?? []),
        },
    ];
}

/**
 * Shows the post at once, sends it after the earlier ones of its channel or thread, and replaces it by the server's
 * copy. Leaves failures to the caller.
 */
export const sendPost =
    (post: PendingPost, files: FileInfoRecord[]): AsyncAction<PostRecord> =>
    async (dispatch, getState, services) => {
        const {sending, losses, delayed} = outboxOf(services);
        const queue = getSendQueue(post);
        const lossBefore = losses.get(queue);
        sending.set(post.id, undefined);
        if (getState().websocket.connected) {
            delayed.delete(post.id);
        } else {
            delayed.add(post.id);
        }
        const wasUnread = isManuallyUnread(getState(), post.channel_id);
        dispatch(batchActions(showPending(getState(), post, files), 'BATCH_CREATE_POST_INIT'));
        // Lets the screen show the post first: on a phone, starting the request takes as long as a frame.
        await new Promise(resolve => setTimeout(resolve));

        const endReading = dispatch(watchReadRequest(post.channel_id));
        const isSignedIn = () => getCurrentUserId(getState()) === post.user_id;
        const request = callServer(client => client.createPost({...post, id: '', create_at: 0}), {report: false});
        const attempt: AsyncAction<PostRecord> = async () => {
            const arrived = sending.get(post.id);
            if (arrived) {
                return {data: arrived};
            }
            if (!isSignedIn()) {
                return {error: new Error('The user has signed out.')};
            }
            const result = await dispatch(request);
            if (isNetworkError(result.error)) {
                // The websocket may notice the outage only later.
                for (const id of sending.keys()) {
                    delayed.add(id);
                }
            }
            return result;
        };
        const sendInOrder: AsyncAction<PostRecord> = async () => {
            const loss = losses.get(queue);
            if (loss !== lossBefore) {
                // An earlier post was lost while this one waited, and must not arrive after it.
                return {error: loss};
            }
            const result = await dispatch(withRetry(attempt, retryForAWhile(services.client)));
            if (isNetworkError(result.error) && !sending.get(post.id)) {
                losses.set(queue, result.error);
            }
            return result;
        };
        // Later posts wait until this one is sent or has failed for good.
        const answer = await dispatch(runInQueue(queue, sendInOrder));
        const sent = answer.data ?? sending.get(post.id);
        sending.delete(post.id);
        if (!sent || !isSignedIn()) {
            return answer;
        }
        const state = getState();
        // The user may have marked the channel as unread during the request, or not have seen it when writing a reply.
        const isRead = (wasUnread || !isManuallyUnread(state, post.channel_id)) && !isReadInThread(state, post);
        const isUnseen = delayed.has(post.id);
        if (isUnseen) {
            delayed.add(sent.id);
        }
        const records = showSent(state, post.id, {...sent, ownPost: isRead && !isUnseen}, files);
        if (isRead) {
            const {channel_id: channelId, create_at: until} = sent;
            records.push({type: 'CHANNEL_READ', data: {channelId, until, isUnseen}});
        }
        dispatch(batchActions(records, 'BATCH_CREATE_POST'));
        dispatch(recountTeamOf(sent.channel_id));
        if (isCountUncertain(state.entities.channels, sent)) {
            dispatch(recountChannel(sent.channel_id));
        }
        if (!isReadInThread(state, post)) {
            endReading(sent.id);
        }
        return {data: sent};
    };

/** Whether the post is in the open channel or thread. Menus and other screens that cover it don't count. */
const isInOpenList = (state: GlobalState, post: PostRecord): boolean =>
    isPostSelected(state, post.root_id) ||
    (!isReadInThread(state, post) && post.channel_id === getCurrentChannelId(state) && !getViewingGlobalThreads(state));

/**
 * Marks the post as failed, so that the user can send it again. If its channel or thread is no longer open, also shows an
 * alert. A post that the server would refuse again moves back into the composer, and the user sees the reason.
 */
const handleFailure =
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
        if (isKept && isInOpenList(getState(), post)) {
            events.emit('post_failed');
        } else if (isKept) {
            const channelName = getChannelNameWithTeam(getState(), post.channel_id);
            const [thread = ''] = BEGINNING.exec(root?.message ?? '') ?? [];
            const text = isReadInThread(getState(), post) ? 'mobile.post.failed_reply' : 'mobile.routes.thread_crt.in';
            tell({title: 'mobile.post.failed_title', text, values: {channelName, thread}});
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

/**
 * Shows a post at once, and sends it. The result is true if it was sent or is being sent already, and false if it
 * failed. A failed post stays in the list, or returns to the composer if the server would refuse it again.
 */
export const createPost =
    (post: NewPost, uploadedFiles: FileInfoRecord[] = []): Thunk<Promise<{data: boolean}>> =>
    async (dispatch, getState, services) => {
        const {sending, takeTime} = outboxOf(services);
        if (sending.has(post.pending_post_id ?? '')) {
            return {data: true};
        }
        const files = uploadedFiles.length ? uploadedFiles : getFilesOf(getState(), post);
        const pending = toPending(post, getCurrentUserId(getState()), takeTime(), files);
        const {error} = await dispatch(sendPost(pending, files));
        if (error) {
            dispatch(handleFailure(pending, error));
            return {data: false};
        }
        dispatch(addRecentUsedEmojisInMessage(post.message));
        return {data: true};
    };
