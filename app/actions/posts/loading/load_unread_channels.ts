import type {AsyncAction} from '@/actions/server_call';
import {isArchivedChannel} from '@/model/channels/channels';
import type {ChannelMemberRecord, ChannelRecord} from '@/model/channels/types';
import {isUnreadChannel} from '@/model/channels/unread_counts';
import type {PostListResponse} from '@/model/posts/types';
import {isNetworkError} from '@/model/server_error';
import {getCurrentChannelId, getCurrentUserId} from '@/store/selectors/current';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import {missedPosts} from './load_channel_posts';
import {loadPosts} from './load_posts';

/**
 * The number of channels that are loaded at once. Browsers open only six connections to a server, and after a night,
 * hundreds of channels can be unread: the one that the user opens must not wait for them.
 */
const MAX_PARALLEL = 3;

/**
 * Loads the missing posts of those channels that are unread, except the current one, before the user opens them. Stops
 * after a network error, or when the user signs out. When some of the requests fail, the result is the first error.
 */
export const loadUnreadChannelPosts =
    (channels: ChannelRecord[], members: ChannelMemberRecord[]): AsyncAction<PostListResponse[]> =>
    async (dispatch, getState) => {
        // The request of the channel that is about to open goes first.
        await new Promise(resolve => setTimeout(resolve));
        const state = getState();
        const memberships = Object.fromEntries(members.map(member => [member.channel_id, member]));
        const unread = channels.filter(
            channel =>
                channel.id !== getCurrentChannelId(state) &&
                !isArchivedChannel(channel) &&
                isUnreadChannel(memberships, channel, isCollapsedThreadsEnabled(state)),
        );
        const loaded: PostListResponse[] = [];
        let failure: unknown;
        for (let start = 0; start < unread.length; start += MAX_PARALLEL) {
            const part = unread.slice(start, start + MAX_PARALLEL);
            const {data = [], error} = await dispatch(
                loadPosts(now => part.map(({id}) => missedPosts(now, id)), {canWait: true}),
            );
            loaded.push(...data);
            failure ??= error;
            if (isNetworkError(error) || getCurrentUserId(getState()) !== getCurrentUserId(state)) {
                break;
            }
        }
        return failure ? {error: failure} : {data: loaded};
    };
