import {
    makeDirectChannelVisibleIfNecessary,
    makeGroupMessageVisibleIfNecessary,
    markChannelAsUnread,
} from '@/actions/channels/channel_records';
import {markAsViewedAndReadBatch} from '@/actions/channels/channel_switching';
import {isCounted, seenPostRecords} from '@/actions/channels/reading_records';
import {newPostRecords} from '@/actions/posts/arriving_posts';
import {noteSent} from '@/actions/posts/create_post';
import {getUnreadPostData} from '@/actions/posts/mark_unread';
import {getPostsAdditionalDataBatch} from '@/actions/posts/post_loading';
import {postDeleted, receivedPost} from '@/actions/posts/post_records';
import {getUserIdFromChannelName} from '@/model/channels/channels';
import {General} from '@/model/general';
import {isOwnWord, isPostEphemeral, shouldIgnorePost} from '@/model/posts/posts';
import type {Action} from '@/store/actions';
import {getMyChannelMember} from '@/store/selectors/channels';
import {getCurrentChannelId, getCurrentUserId} from '@/store/selectors/current';
import {getViewingGlobalThreads} from '@/store/selectors/threads';
import {isManuallyUnread} from '@/store/selectors/unreads';
import type {Thunk} from '@/store/store';
import {fetchChannelAndAddToSidebar} from './channel_events';
import type {EventHandler, NewPostData} from './events';

/** Counts the post as read or unread in its channel. */
const countPost =
    ({post, team_id: teamId = '', mentions}: NewPostData): Thunk<Action[]> =>
    (dispatch, getState) => {
        const state = getState();
        const {channel_id: channelId, root_id: rootId} = post;
        if (shouldIgnorePost(post)) {
            return [];
        }
        const isOwn = isOwnWord(getCurrentUserId(state), post);
        const isOnScreen = channelId === getCurrentChannelId(state) && !getViewingGlobalThreads(state);
        if ((isOwn || isOnScreen) && !isManuallyUnread(state, channelId)) {
            const read = dispatch(markAsViewedAndReadBatch(channelId, '', !isOwn));
            // What the server shows to this user alone is not in its counts.
            return isCounted(state, post) || isPostEphemeral(post)
                ? read
                : [...read, ...seenPostRecords(channelId, !rootId)];
        }
        return isCounted(state, post) ? [] : markChannelAsUnread(state, teamId, channelId, mentions, !rootId);
    };

/** A conversation that the user has put away comes back with its next message. */
const showConversation =
    ({post, channel_type: type, channel_name: name = ''}: NewPostData): Thunk<Promise<Action[]>> =>
    async (dispatch, getState) => {
        if (type === General.GM_CHANNEL) {
            return (await dispatch(makeGroupMessageVisibleIfNecessary(post.channel_id))) ?? [];
        }
        const teammateId = getUserIdFromChannelName(getCurrentUserId(getState()), name);
        const shown = type === General.DM_CHANNEL && dispatch(makeDirectChannelVisibleIfNecessary(teammateId));
        return shown ? [shown] : [];
    };

export const handleNewPostEvent: EventHandler<'posted' | 'ephemeral_message'> =
    ({data}) =>
    async (dispatch, getState) => {
        const {post} = data;
        const {channel_id: channelId, root_id: rootId, user_id: userId} = post;
        const ownPost = userId === getCurrentUserId(getState());
        const activity: Action = {type: 'RECEIVED_CHANNEL_ACTIVITY', data: {channelId, time: post.create_at}};
        const counted = dispatch(noteSent(post));
        if (counted) {
            // Whoever sends a post on this device puts it in the place of the one that waits. What was unread before it,
            // the server takes for read.
            return [...dispatch(markAsViewedAndReadBatch(channelId, '', false)), ...counted, activity];
        }
        const shown = await dispatch(newPostRecords({...post, ownPost}));
        const conversation = await dispatch(showConversation(data));
        // That the user has come into a channel is an event of its own.
        const isKnown = shouldIgnorePost(post) || getMyChannelMember(getState(), channelId);
        const channel = isKnown ? [] : await dispatch(fetchChannelAndAddToSidebar(channelId, false));
        return [
            ...dispatch(countPost(data)),
            ...(isPostEphemeral(post) ? [] : [activity]),
            // Last, because its counts have the post in them.
            ...channel,
            ...shown,
            ...conversation,
            {type: 'stop_typing', data: {id: channelId + rootId, userId, now: Date.now()}},
        ];
    };

export const handlePostEdited: EventHandler<'post_edited'> =
    ({data: {post}}) =>
    async dispatch => {
        const {data: needed} = await dispatch(getPostsAdditionalDataBatch([post]));
        return [receivedPost(post), ...needed];
    };

export const handlePostDeleted: EventHandler<'post_deleted'> = ({data}) => [postDeleted(data.post)];

export const handlePostUnread: EventHandler<'post_unread'> =
    ({data, broadcast: {team_id = '', channel_id = ''}}) =>
    (_dispatch, getState) =>
        isManuallyUnread(getState(), channel_id)
            ? []
            : [{type: 'POST_UNREAD_SUCCESS', data: getUnreadPostData({...data, team_id, channel_id}, getState())}];
