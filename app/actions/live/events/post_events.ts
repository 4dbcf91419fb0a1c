import {channelStats} from '@/actions/channels/channel_stats';
import {newMessagesLineRemoved} from '@/actions/channels/channel_view';
import {keepUnseen, restoredViewsOf} from '@/actions/channels/keep_unseen';
import {markAsViewedAndReadBatch, readChannelInThread, readVisibleChannel} from '@/actions/channels/mark_channel_read';
import {isChannelBeingRead} from '@/actions/channels/opened_channel';
import {recountChannel} from '@/actions/channels/recount_channel';
import {newPostsCounted} from '@/actions/channels/update_unread_counts';
import {getMarkedReadAt, recordReading} from '@/actions/channels/view_reports';
import {
    makeDirectChannelVisibleIfNecessary,
    makeGroupMessageVisibleIfNecessary,
} from '@/actions/direct_messages/show_direct_message';
import {rescueReplies} from '@/actions/drafts/save_draft';
import {scrollToAnswer} from '@/actions/integrations/scroll_to_answer';
import {startLoad} from '@/actions/loads';
import {clearPostNotifications} from '@/actions/notifications/clear_notifications';
import {postDeleted, receivedNewPosts, receivedPost} from '@/actions/posts/action_creators';
import {recordsOfLatePosts} from '@/actions/posts/loading/channel_since';
import {completePosts} from '@/actions/posts/loading/complete_post';
import {getPost as fetchPost} from '@/actions/posts/loading/load_posts';
import {getUnreadPostData, markedHereOf} from '@/actions/posts/mark_post_unread';
import {matchSentPost} from '@/actions/posts/outbox';
import {showSent} from '@/actions/posts/send_post';
import {recountTeamOf} from '@/actions/teams/recount_teams';
import {getUserIdFromChannelName} from '@/model/channels/channels';
import {General} from '@/model/general';
import {isOwnMessage, isPostEphemeral, shouldIgnorePost} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import type {Action} from '@/store/actions';
import {getMyChannelMember} from '@/store/selectors/channels/channels';
import {isManuallyUnread} from '@/store/selectors/channels/unread_counts';
import {getCurrentChannelId, getCurrentUserId} from '@/store/selectors/current';
import {getPost, marksChannelRead} from '@/store/selectors/posts/posts';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import {isCountUncertain} from '@/store/slices/channels/counted_posts';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import {loadForEvent} from '../resync_state';
import {fetchChannelAndAddToSidebar, readIfViewedSince} from './channel_events';
import type {EventActions, EventHandler, NewPostData} from './event_types';

/**
 * Counts new posts as read or unread. A post that the user has written on another device marks all earlier ones as read,
 * unless it was written in a collapsed thread, or the user has marked the channel as unread.
 */
const countPosts =
    (channelId: string, received: NewPostData[]): Thunk<Action[]> =>
    (dispatch, getState, {client}) => {
        const state = getState();
        const counted = received.map(({post}) => post).filter(post => !shouldIgnorePost(post));
        // The store already has those that this device has sent.
        const own = isManuallyUnread(state, channelId)
            ? undefined
            : counted.findLast(post => marksChannelRead(state, post) && !getPost(state, post.id));
        // Posts from before the connection arrive all at once, so the user does not see them all.
        const connectedAt = client.getLatestTime(state.websocket.lastConnectAt);
        const isRead = dispatch(isChannelBeingRead(channelId)) && counted.every(post => post.create_at > connectedAt);
        const posts = received.map(each => ({...each, isRead: isRead || each.post.create_at <= (own?.create_at ?? 0)}));
        // The server has marked the channel as read with the user's own posts.
        const isReported = counted.every(post => marksChannelRead(state, post));
        return [
            ...newPostsCounted(state, channelId, posts, received[0]?.team_id),
            ...(isRead && !isReported ? dispatch(markAsViewedAndReadBatch(channelId)) : []),
            ...(own
                ? [
                      newMessagesLineRemoved(channelId),
                      {type: 'CHANNEL_READ', data: {channelId, until: own.create_at}} as const,
                  ]
                : []),
        ];
    };

/** Shows a hidden direct or group channel in the sidebar again when it gets a new post. */
const showConversation =
    ({post, channel_type: type, channel_name: name = ''}: NewPostData): Thunk =>
    (dispatch, getState) => {
        if (type === General.GM_CHANNEL) {
            dispatch(makeGroupMessageVisibleIfNecessary(post.channel_id));
        } else if (type === General.DM_CHANNEL) {
            const teammateId = getUserIdFromChannelName(getCurrentUserId(getState()), name);
            dispatch(makeDirectChannelVisibleIfNecessary(teammateId));
        }
    };

const endTyping = (state: GlobalState, {channel_id, root_id, user_id: userId}: PostRecord): Action[] => {
    const id = channel_id + root_id;
    return state.entities.typing[id]?.[userId] ? [{type: 'stop_typing', data: {id, userId, now: Date.now()}}] : [];
};

/**
 * Returns the actions that store new posts, count them as read or unread, and load what is missing to show them. If the
 * user is reading the channel, also reports it to the server as viewed. All posts have to be of one channel, the oldest
 * first. Those that this device is sending take the place of their pending copies.
 */
export const handleNewPosts =
    (all: NewPostData[]): Thunk<EventActions | Promise<EventActions>> =>
    (dispatch, getState, services) => {
        const state = getState();
        const userId = getCurrentUserId(state);
        const channelId = all[0]?.post.channel_id ?? '';
        const markedReadAt = getMarkedReadAt(services, channelId);
        const sent = all.filter(({post}) => dispatch(matchSentPost(post)));
        const received = all.filter(each => !sent.includes(each));
        const posts = received.map(({post}) => post);
        const counted: EventActions = [
            ...sent.flatMap(({post}) => showSent(state, post)),
            ...dispatch(countPosts(channelId, received)),
            // Also after a message from this device: the request that shows a new conversation may have failed.
            ...all.slice(-1).map(showConversation),
        ];
        if (all.some(({post}) => !isPostEphemeral(post) && isCountUncertain(state.entities.channels, post))) {
            counted.push(recountChannel(channelId));
        }
        if (!posts.length) {
            return counted;
        }
        for (const post of posts) {
            dispatch(scrollToAnswer(post));
        }
        const actions: EventActions = [
            ...counted,
            ...recordsOfLatePosts(state, channelId, posts),
            receivedNewPosts(posts, isCollapsedThreadsEnabled(state)),
            ...posts.flatMap(post => endTyping(state, post)),
            completePosts(...posts),
            ...(posts.some(({create_at}) => create_at <= markedReadAt) ? [keepUnseen(channelId)] : []),
            readChannelInThread(channelId, {haveJustArrived: true}),
        ];
        if (isManuallyUnread(state, channelId) && posts.some(post => marksChannelRead(state, post))) {
            // On the server, a message from another device has marked the channel as read.
            actions.push(readIfViewedSince(channelId));
        }
        // When the user joins a channel, another event adds the channel.
        const isKnown = posts.every(shouldIgnorePost) || getMyChannelMember(state, channelId);
        if (!isKnown || posts.some(post => isOwnMessage(userId, post))) {
            actions.push(recountTeamOf(channelId));
        }
        return isKnown
            ? actions
            : dispatch(fetchChannelAndAddToSidebar(channelId)).then(channel => [...actions, ...channel]);
    };

export const handleNewPostEvent: EventHandler<'posted' | 'ephemeral_message'> = ({data}) => handleNewPosts([data]);

/** Reloads the number of pinned posts if a post of the current channel was pinned or unpinned. */
const reloadPinnedCount = (state: GlobalState, {id, channel_id}: PostRecord, isPinned = false): EventActions =>
    channel_id === getCurrentChannelId(state) && isPinned !== Boolean(getPost(state, id)?.is_pinned)
        ? [startLoad(channelStats(channel_id))]
        : [];

export const handlePostEdited: EventHandler<'post_edited'> =
    ({data: {post}}) =>
    (_dispatch, getState) => [
        receivedPost(post),
        completePosts(post),
        ...reloadPinnedCount(getState(), post, post.is_pinned),
    ];

/**
 * Deletes a post and its notification. The user's unsent replies to it move to the text box of the channel, or of the
 * thread while that is open. With collapsed threads, the root post of a deleted reply is reloaded, because it lists the
 * participants.
 */
export const handlePostDeleted: EventHandler<'post_deleted'> =
    ({data: {post}}) =>
    (dispatch, getState) => {
        if (!post.root_id) {
            dispatch(rescueReplies(post.channel_id, post.id));
        }
        clearPostNotifications(post.id);
        const state = getState();
        const isRootShown = isCollapsedThreadsEnabled(state) && getPost(state, post.root_id);
        return [
            postDeleted(post),
            ...(isRootShown ? [loadForEvent(fetchPost(post.root_id))] : []),
            ...reloadPinnedCount(state, post),
        ];
    };

/**
 * A post was marked as unread: by the user on another device, or by `keepUnseen` on this one. Updates the unread counts of its
 * channel and team, unless the user has marked the channel as unread here, too.
 */
export const handlePostUnread: EventHandler<'post_unread'> =
    ({data, broadcast: {team_id = '', channel_id = ''}}) =>
    (_dispatch, getState, services) => {
        const state = getState();
        const markedHere = markedHereOf(services);
        if (isManuallyUnread(state, channel_id) && markedHere.has(channel_id)) {
            return [];
        }
        markedHere.delete(channel_id);
        const member = getMyChannelMember(state, channel_id);
        const restored = restoredViewsOf(services);
        const isRestored = restored.get(channel_id) === data.last_viewed_at && restored.delete(channel_id);
        const change: Action =
            member && isRestored
                ? {type: 'RECEIVED_MY_CHANNEL_MEMBER', data: {...member, ...data}}
                : {type: 'POST_UNREAD_SUCCESS', data: getUnreadPostData({...data, team_id, channel_id}, state)};
        // Unless the user has marked it, they may be reading the channel again.
        return [recordReading(channel_id), change, readVisibleChannel(), recountTeamOf(channel_id)];
    };
