import {recountChannel} from '@/actions/channels/load_channel';
import {countRecords, readRecords} from '@/actions/channels/reading_records';
import {addRecentUsedEmojisInMessage} from '@/actions/emojis/recent_emojis';
import {callServer} from '@/actions/server_call';
import type {FileInfoRecord} from '@/model/files/types';
import type {PostRecord} from '@/model/posts/types';
import {serverErrorId} from '@/model/server_error';
import {perServices} from '@/services';
import {type Action, batchActions} from '@/store/actions';
import {getCurrentUserId} from '@/store/selectors/current';
import {getPost} from '@/store/selectors/posts/posts';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import {isOvertaken} from '@/store/slices/channels/tallies';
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

const isRefusal = (error: unknown): boolean => REFUSALS.includes(serverErrorId(error));

/**
 * What is on its way. The store does not tell: after a start it may hold posts that were being sent when the app ended,
 * and that nobody sends any more.
 */
const outboxOf = perServices(() => {
    let lastTime = 0;
    return {
        /** Pending ids, and what the server has told of the posts before it answered. */
        sending: new Map<string, PostRecord | undefined>(),
        /** The present, or just after it for the second of two posts: the time makes their ids. */
        takeTime() {
            lastTime = Math.max(Date.now(), lastTime + 1);
            return lastTime;
        },
    };
});

/** Whether this device is sending the post that the server tells of. Should the answer get lost, this takes its place. */
export const noteSent =
    (post: PostRecord): Thunk<boolean> =>
    (_dispatch, _getState, services) => {
        const {sending} = outboxOf(services);
        const pendingId = post.pending_post_id ?? '';
        const isSending = sending.has(pendingId);
        if (isSending) {
            sending.set(pendingId, post);
        }
        return isSending;
    };

/** A post that is sent again keeps its id and its time, and so its place. */
function toPending(post: NewPost, userId: string, time: number, files: FileInfoRecord[]): PendingPost {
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
        ownPost: true,
        ...(files.length && {file_ids: files.map(byId)}),
    };
}

/** The files of a post that is sent again; none if the store has lost one, so that the server's answer tells them. */
function getFilesOf(state: GlobalState, {file_ids: ids = []}: NewPost): FileInfoRecord[] {
    const files = ids.flatMap(id => state.entities.files.files.get(id) ?? []);
    return files.length === ids.length ? files : [];
}

const showPending = (state: GlobalState, post: PendingPost, files: FileInfoRecord[]): Action[] => [
    ...(files.length ? [{type: 'RECEIVED_FILES_FOR_POST', postId: post.id, data: files} as const] : []),
    receivedNewPost(post, isCollapsedThreadsEnabled(state)),
];

/** The server's post takes the place of the one that waited. What was unread before it, the server takes for read. */
function showSent(state: GlobalState, pendingId: string, sent: PostRecord, files: FileInfoRecord[]): Action[] {
    const post = {...sent, ownPost: true};
    return [
        receivedPost(post),
        // Deleted here when it was on its way already, it shows like any other that the channel has.
        ...(getPost(state, pendingId) ? [] : [receivedNewPost(post, isCollapsedThreadsEnabled(state))]),
        ...countRecords(state, sent.channel_id, [{post: sent, isSeen: true}]),
        ...readRecords(state, sent.channel_id, sent.create_at),
        {type: 'RECEIVED_FILES_FOR_POST', postId: sent.id, data: files.length ? files : (sent.metadata?.files ?? [])},
    ];
}

/** A post that could not be sent stays, to be tried again. */
function showFailed(state: GlobalState, post: PendingPost, error: unknown): Action[] {
    // No longer shown, it came with the server's event though the answer got lost, or the user has deleted it.
    const shown = getPost(state, post.id);
    return [
        {type: 'CREATE_POST_FAILURE', error},
        shown && !isRefusal(error) ? receivedPost(revised(shown, {failed: true})) : postRemoved(post),
    ];
}

/** Shows a post at once and sends it. Gives whether it was sent, or is being sent already. */
export const createPost =
    (post: NewPost, given: FileInfoRecord[] = []): Thunk<Promise<{data: boolean}>> =>
    async (dispatch, getState, services) => {
        const {sending, takeTime} = outboxOf(services);
        if (sending.has(post.pending_post_id ?? '')) {
            return {data: true};
        }
        const files = given.length ? given : getFilesOf(getState(), post);
        const pending = toPending(post, getCurrentUserId(getState()), takeTime(), files);
        sending.set(pending.id, undefined);
        dispatch(batchActions(showPending(getState(), pending, files), 'BATCH_CREATE_POST_INIT'));
        // The user sees it before the request is made: that alone takes a phone as long as a frame.
        await new Promise(resolve => setTimeout(resolve));

        const {data, error} = await dispatch(
            callServer(client => client.createPost({...pending, id: '', create_at: 0}), {report: false}),
        );
        const sent = data ?? sending.get(pending.id);
        sending.delete(pending.id);
        if (!sent) {
            dispatch(batchActions(showFailed(getState(), pending, error), 'BATCH_CREATE_POST_FAILED'));
            return {data: false};
        }
        const state = getState();
        dispatch(batchActions(showSent(state, pending.id, sent, files), 'BATCH_CREATE_POST'));
        if (isOvertaken(state.entities.channels, sent)) {
            dispatch(recountChannel(sent.channel_id));
        }
        dispatch(addRecentUsedEmojisInMessage(post.message));
        return {data: true};
    };
