import {teamPostsCounted} from '@/actions/channels/update_unread_counts';
import type {AsyncAction} from '@/actions/server_call';
import {batchActions} from '@/store/actions';
import {getStoredChannel} from '@/store/selectors/channels/channels';
import {getCurrentUserId} from '@/store/selectors/current';
import {generateId} from '@/utils/generate_id';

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
