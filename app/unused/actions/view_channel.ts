import {markChannelViewedAndRead} from '@/actions/channels/mark_channel_read';
import {saveViewTime} from '@/actions/channels/save_view_time';
import {teamPostsCounted} from '@/actions/channels/update_unread_counts';
import {type AsyncAction, callServer} from '@/actions/server_call';
import {loadRolesIfNeeded} from '@/actions/users/roles';
import {getRoleNames} from '@/model/roles/roles';
import {type Action, batchActions} from '@/store/actions';
import {getMyChannelMember, getStoredChannel} from '@/store/selectors/channels/channels';
import {isManuallyUnread} from '@/store/selectors/channels/unread_counts';
import {getCurrentUserId} from '@/store/selectors/current';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import {generateId} from '@/utils/generate_id';

export const markChannelAsRead = markChannelViewedAndRead;

/**
 * Counts one new post as unread in the store, without the post itself. Posts that arrive as events are counted by
 * `newPostsCounted`. `mentions` holds the ids of the mentioned users.
 */
export const markChannelAsUnread =
    (teamId: string, channelId: string, mentions: string | string[] = [], isRoot = false): AsyncAction =>
    async (dispatch, getState) => {
        const state = getState();
        const post = {
            id: generateId(),
            time: (getStoredChannel(state, channelId)?.last_post_at ?? 0) + 1,
            isRoot,
            mentionsUser: mentions.includes(getCurrentUserId(state)),
        };
        dispatch(
            batchActions([
                {type: 'POSTS_COUNTED', data: {channelId, posts: [post]}},
                ...teamPostsCounted(state, channelId, [post], teamId),
            ]),
        );
        return {data: true};
    };

/* These actions store when a channel was viewed, and leave the stored unread counts alone. See mark_channel_read.ts. */

/** The previous channel, unless the user has marked it as unread. */
const getReadPreviousChannel = (state: GlobalState, channelId: string, previousChannelId: string): string =>
    previousChannelId === channelId || isManuallyUnread(state, previousChannelId) ? '' : previousChannelId;

/**
 * Stores the current time as the last view of the channel, and of the previous one if that counts as read. Their unread
 * counts stay, but the channel is no longer marked as unread by the user.
 */
export const markChannelAsViewed =
    (channelId: string, previousChannelId = ''): Thunk<{data: true}> =>
    (dispatch, getState, {client}) => {
        const state = getState();
        const last_viewed_at = client.getEarliestTime(client.now());
        const members = [channelId, getReadPreviousChannel(state, channelId, previousChannelId)].flatMap(
            id => getMyChannelMember(state, id) ?? [],
        );
        const actions: Action[] = members.map(({channel_id}) => ({
            type: 'RECEIVED_LAST_VIEWED_AT',
            data: {channel_id, last_viewed_at},
        }));
        if (isManuallyUnread(state, channelId)) {
            actions.push({type: 'REMOVE_MANUALLY_UNREAD', data: {channelId}});
        }
        if (actions.length) {
            dispatch(batchActions(actions));
            dispatch(loadRolesIfNeeded(getRoleNames(members)));
        }
        return {data: true};
    };

/**
 * Marks the channel as read on the server, and then runs `markChannelAsViewed`. Also saves the time as a preference,
 * which keeps direct and group channels in the sidebar.
 */
export const viewChannel =
    (channelId: string, previousChannelId = ''): AsyncAction =>
    async (dispatch, getState) => {
        dispatch(saveViewTime(channelId));
        const previousId = getReadPreviousChannel(getState(), channelId, previousChannelId);
        const {error} = await dispatch(callServer(client => client.viewMyChannel(channelId, previousId)));
        return error ? {error} : dispatch(markChannelAsViewed(channelId, previousId));
    };
