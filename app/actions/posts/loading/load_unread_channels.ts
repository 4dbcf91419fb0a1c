import type {AsyncAction} from '@/actions/server_call';
import {isArchivedChannel} from '@/model/channels/channels';
import type {ChannelMemberRecord, ChannelRecord} from '@/model/channels/types';
import {isUnreadChannel} from '@/model/channels/unread_counts';
import type {PostListResponse} from '@/model/posts/types';
import {getCurrentChannelId} from '@/store/selectors/current';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import {missedPosts} from './load_channel_posts';
import {loadPosts} from './load_posts';

/** Loads the missing posts of those channels that are unread, except the current one, before the user opens them. */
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
        return dispatch(loadPosts(now => unread.map(({id}) => missedPosts(now, id))));
    };
