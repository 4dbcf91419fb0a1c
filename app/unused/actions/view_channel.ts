import {getReadPreviousChannel, markChannelViewedAndRead} from '@/actions/channels/mark_channel_read';
import {teamPostsCounted} from '@/actions/channels/update_unread_counts';
import {type AsyncAction, callServer} from '@/actions/server_call';
import {buildPreference, savePreferences} from '@/actions/users/preferences';
import {loadRolesIfNeeded} from '@/actions/users/roles';
import {getRoleNames} from '@/model/roles/roles';
import {Preferences} from '@/model/settings/preferences';
import {type Action, batchActions} from '@/store/actions';
import {getMyChannelMember, getStoredChannel} from '@/store/selectors/channels/channels';
import {isManuallyUnread} from '@/store/selectors/channels/unread_counts';
import {getCurrentUserId} from '@/store/selectors/current';
import {getInt} from '@/store/selectors/settings/preferences';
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

const VIEW_TIME_INTERVAL = 3 * 60 * 60 * 1000;

/**
 * Saves when the channel was viewed. The sidebar hides conversations that were not viewed for days, so hours will do.
 */
const saveViewTime =
    (channelId: string): Thunk =>
    (dispatch, getState) => {
        const category = Preferences.CATEGORY_CHANNEL_APPROXIMATE_VIEW_TIME;
        const userId = getCurrentUserId(getState());
        const now = Date.now();
        if (getInt(getState(), category, channelId) < now - VIEW_TIME_INTERVAL) {
            dispatch(savePreferences(userId, [buildPreference(category, userId, channelId, String(now))]));
        }
    };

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
