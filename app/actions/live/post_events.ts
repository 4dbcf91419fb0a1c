import {recountChannel} from '@/actions/channels/load_channel';
import {markAsViewedAndReadBatch} from '@/actions/channels/mark_channel_read';
import {countRecords, readRecords} from '@/actions/channels/reading_records';
import {
    makeDirectChannelVisibleIfNecessary,
    makeGroupMessageVisibleIfNecessary,
} from '@/actions/conversations/show_conversation';
import {insist} from '@/actions/frame';
import {recordsOfLatePost} from '@/actions/posts/channel_since';
import {completePost} from '@/actions/posts/complete_post';
import {noteSent} from '@/actions/posts/create_post';
import {getPost as fetchPost} from '@/actions/posts/load_posts';
import {getUnreadPostData} from '@/actions/posts/mark_post_unread';
import {postDeleted, receivedNewPost, receivedPost} from '@/actions/posts/post_records';
import {getUserIdFromChannelName} from '@/model/channels/channels';
import {General} from '@/model/general';
import {isOwnWord, isPostEphemeral, shouldIgnorePost} from '@/model/posts/posts';
import type {Action} from '@/store/actions';
import {getMyChannelMember} from '@/store/selectors/channels/channels';
import {isManuallyUnread} from '@/store/selectors/channels/unreads';
import {getCurrentChannelId, getCurrentUserId} from '@/store/selectors/current';
import {getPost} from '@/store/selectors/posts/posts';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import {getViewingGlobalThreads} from '@/store/selectors/threads';
import {isOvertaken} from '@/store/slices/channels/tallies';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import {fetchChannelAndAddToSidebar} from './channel_events';
import type {Consequences, EventHandler, NewPostData} from './events';

/** Whether the user sees at once what is written in the channel. */
export const isBeingRead = (state: GlobalState, channelId: string): boolean =>
    channelId === getCurrentChannelId(state) && !getViewingGlobalThreads(state) && !isManuallyUnread(state, channelId);

/** Counts the post as read or unread in its channel. What was unread before the user's own, the server takes for read. */
const countPost =
    ({post, team_id: teamId, mentions}: NewPostData): Thunk<Action[]> =>
    (dispatch, getState) => {
        const state = getState();
        const {channel_id: channelId, create_at: time} = post;
        const isOwn = isOwnWord(getCurrentUserId(state), post);
        const isSeen = !shouldIgnorePost(post) && (isOwn || isBeingRead(state, channelId));
        const counted = countRecords(state, post, {teamId, mentions, isSeen});
        if (!isSeen) {
            return counted;
        }
        const read = isOwn ? readRecords(state, channelId, time) : dispatch(markAsViewedAndReadBatch(channelId));
        return [...counted, ...read];
    };

/** A conversation that the user has put away comes back with its next message. */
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

/** Counts and shows the post at once, as what is told later may build on it. */
export const handleNewPostEvent: EventHandler<'posted' | 'ephemeral_message'> =
    ({data}) =>
    (dispatch, getState) => {
        const {post} = data;
        const {channel_id: channelId, root_id: rootId, user_id: userId} = post;
        const state = getState();
        const counted: Consequences = dispatch(countPost(data));
        if (!isPostEphemeral(post) && isOvertaken(state.entities.channels, post)) {
            counted.push(recountChannel(channelId));
        }
        if (dispatch(noteSent(post))) {
            // Whoever sends a post on this device puts it in the place of the one that waits.
            return counted;
        }
        const shown = {...post, ownPost: userId === getCurrentUserId(state)};
        const news: Consequences = [
            ...counted,
            ...recordsOfLatePost(state, post),
            receivedNewPost(shown, isCollapsedThreadsEnabled(state)),
            {type: 'stop_typing', data: {id: channelId + rootId, userId, now: Date.now()}},
            completePost(post),
            showConversation(data),
        ];
        // That the user has come into a channel is an event of its own.
        const isKnown = shouldIgnorePost(post) || getMyChannelMember(state, channelId);
        return isKnown
            ? news
            : dispatch(fetchChannelAndAddToSidebar(channelId, false)).then(channel => [...news, ...channel]);
    };

export const handlePostEdited: EventHandler<'post_edited'> = ({data: {post}}) => [
    receivedPost(post),
    completePost(post),
];

/** Who still takes part in a thread, only its root tells. */
export const handlePostDeleted: EventHandler<'post_deleted'> =
    ({data: {post}}) =>
    (_dispatch, getState) => {
        const state = getState();
        const isRootShown = isCollapsedThreadsEnabled(state) && getPost(state, post.root_id);
        return [postDeleted(post), ...(isRootShown ? [insist(fetchPost(post.root_id))] : [])];
    };

export const handlePostUnread: EventHandler<'post_unread'> =
    ({data, broadcast: {team_id = '', channel_id = ''}}) =>
    (_dispatch, getState) =>
        isManuallyUnread(getState(), channel_id)
            ? []
            : [{type: 'POST_UNREAD_SUCCESS', data: getUnreadPostData({...data, team_id, channel_id}, getState())}];
