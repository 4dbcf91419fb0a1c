/*
 * Takes new posts into the store and keeps the channel's counts in step. `handleNewPost` parses
 * the event, completes the user's membership if needed, and passes the post through
 * `receiveArrivedPost` to `lastPostActions`, which stores it before counting it. `newPostRecords`
 * goes another way: it dispatches no update of the post itself but returns the actions, so that
 * the caller can apply them together, and it counts nothing.
 */
import {getMyChannelMember} from '@/actions/channels/channel_membership';
import {markChannelAsRead, markChannelAsUnread, markChannelAsViewed} from '@/actions/channels/channel_reading';
import {seenPostRecords} from '@/actions/channels/reading_records';
import type {AsyncAction} from '@/actions/frame';
import {makeDirectChannelVisibleIfNecessary, makeGroupMessageVisibleIfNecessary} from '@/actions/users/preferences';
import {getUserIdFromChannelName} from '@/model/channels/channels';
import {General} from '@/model/general';
import {isOwnWord, shouldIgnorePost} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import {type Action, batchActions} from '@/store/actions';
import {getMyChannelMember as getStoredMember} from '@/store/selectors/channels';
import {getCurrentChannelId, getCurrentUserId} from '@/store/selectors/current';
import {getPost} from '@/store/selectors/posts';
import {isCollapsedThreadsEnabled} from '@/store/selectors/preferences';
import {isManuallyUnread} from '@/store/selectors/unreads';
import type {Thunk} from '@/store/store';
import {getPostThread} from './post_fetching';
import * as loading from './post_loading';
import {receivedNewPost} from './post_records';

/** What the server says of a new post. */
export interface PostedMessage {
    data: {
        /** The post as JSON. */
        post: string;
        channel_type?: string;
        channel_name?: string;
        team_id?: string;
        /** The ids of the mentioned users as a JSON list. */
        mentions?: string;
    };
}

/** The records of a new post with what it takes to show it, for a store update of the caller's. */
export const newPostRecords =
    (post: PostRecord): Thunk<Promise<Action[]>> =>
    async (dispatch, getState) => {
        // A reply whose root is not stored needs its thread, which is awaited here because its
        // records belong in the returned list.
        const isOrphan = post.root_id && !getPost(getState(), post.root_id);
        const thread = isOrphan ? await dispatch(loading.getPostThread(post.root_id, true)) : undefined;
        const {data: needed} = await dispatch(loading.getPostsAdditionalDataBatch([post]));
        return [receivedNewPost(post, isCollapsedThreadsEnabled(getState())), ...(thread?.data ?? []), ...needed];
    };

/**
 * Parses when called, not when dispatched, so malformed JSON throws at the call itself.
 */
export const handleNewPostBatch = ({data}: PostedMessage) => newPostRecords(JSON.parse(data.post));

/** Stores a new post, and counts it as read or unread. */
export const lastPostActions =
    (post: PostRecord, {team_id: teamId = '', mentions}: PostedMessage['data']): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        const before = getState();
        const {channel_id: channelId, root_id: rootId, user_id: userId} = post;
        // The typing id joins channel and root: a reply ends typing in its thread, while an empty
        // root leaves the channel's id alone.
        dispatch(
            batchActions([
                receivedNewPost(post, isCollapsedThreadsEnabled(before)),
                {type: 'stop_typing', data: {id: channelId + rootId, userId, now: Date.now()}},
            ]),
        );
        // Ignored posts are stored all the same, but change no counts.
        if (shouldIgnorePost(post)) {
            return;
        }
        const isOwn = isOwnWord(getCurrentUserId(before), post);
        const isSeen = isOwn || channelId === getCurrentChannelId(before);
        // A channel that the user has marked as unread stays so: even an own post, or one in the
        // open channel, then takes the other branch.
        if (isSeen && !isManuallyUnread(getState(), channelId)) {
            // `!rootId` is true for a post that starts a thread and false for a reply, here as in
            // the unread branch.
            dispatch(batchActions(seenPostRecords(channelId, !rootId)));
            await dispatch(markChannelAsRead(channelId, undefined, !isOwn));
            dispatch(markChannelAsViewed(channelId));
        } else {
            await dispatch(markChannelAsUnread(teamId, channelId, mentions, !rootId));
        }
    };

export const receiveArrivedPost =
    (post: PostRecord, data: PostedMessage['data']): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        // Not awaited, so a slow or failing thread request does not delay storing and counting the
        // reply.
        if (post.root_id && !getPost(getState(), post.root_id)) {
            dispatch(getPostThread(post.root_id));
        }
        await dispatch(lastPostActions(post, data));
    };

/** Takes in a new post, and shows the conversation again that it was written in. */
export const handleNewPost =
    ({data}: PostedMessage): AsyncAction =>
    async (dispatch, getState) => {
        const post: PostRecord = JSON.parse(data.post);
        const {channel_id: channelId} = post;
        const member = getStoredMember(getState(), channelId);
        // A stored membership without a `user_id` is incomplete. It is fetched before the post is
        // counted, as the counts build on it; a channel with no membership at all is not fetched
        // here.
        if (member && !member.user_id) {
            await dispatch(getMyChannelMember(channelId));
        }
        await dispatch(receiveArrivedPost(post, data));
        // Runs after the counting and is not awaited, so the result does not tell whether the
        // conversation was shown again. Events without a `channel_type` skip both cases.
        if (data.channel_type === General.DM_CHANNEL) {
            const teammateId = getUserIdFromChannelName(getCurrentUserId(getState()), data.channel_name ?? '');
            dispatch(makeDirectChannelVisibleIfNecessary(teammateId));
        } else if (data.channel_type === General.GM_CHANNEL) {
            dispatch(makeGroupMessageVisibleIfNecessary(channelId));
        }
        return {data: true};
    };
