/*
 * Combines the slices behind the channel screen. `SELECT_CHANNEL` is the central action: in one
 * dispatch it clears the title, prepares a draft, assumes that older posts exist, drops the times
 * and counts of other channels and decides whether the channel stays in the unread section. The
 * other actions mostly set a single field or one channel's entry.
 */
import type {KeptUnreadChannel} from '@/model/channels/types';
import {getUnread, isUnread} from '@/model/channels/unread_counts';
import type {ViewsState} from '@/store/state';
import type {ById} from '@/utils/records';
import {drop, put} from '@/utils/records';
import type {ActionOf} from '../../actions';
import {combineReducers, slice} from '../../slice';
import {channelDrafts} from './channel_drafts';

type ChannelView = ViewsState['channel'];

function keepUnread(kept: KeptUnreadChannel | null, {data, extra}: ActionOf<'SELECT_CHANNEL'>) {
    // Without details the unread state can't be computed, so the channel is kept as if it were
    // unread without mentions.
    if (!extra) {
        return {id: data, hadMentions: false};
    }
    const {channel, member, collapsedThreads = false} = extra;
    // Incomplete details leave the earlier choice in place, even if it names another channel.
    if (!channel || !member) {
        return kept;
    }
    const unread = getUnread(channel, member, collapsedThreads);
    // With 7 of 10 posts read and no mentions, the result has `hadMentions` false. A fully read
    // channel gives null, which also releases the one kept before.
    return isUnread(unread) ? {id: member.channel_id, hadMentions: unread.mentions > 0} : null;
}

/** Only the open channel has new messages. It keeps them when it opens again after a restart, or in another team. */
const keepOpen = (values: ById<number>, {data: channelId}: ActionOf<'SELECT_CHANNEL'>): ById<number> =>
    drop(values, ...Object.keys(values).filter(id => id !== channelId));

/** The state of the channel screen, with drafts and times by channel. `ViewsState` describes the fields. */
export const channelView = combineReducers<ChannelView>({
    displayName: slice('', {
        SET_CHANNEL_DISPLAY_NAME: (_, {displayName = ''}) => displayName,
        // Otherwise the title set for the previous channel would remain.
        SELECT_CHANNEL: () => '',
    }),
    drafts: channelDrafts,
    isCovered: slice(false, {SET_CHANNEL_COVERED: (_, {data}) => data}),
    loading: slice(false, {SET_CHANNEL_LOADER: (_, {loading}) => loading}),
    refreshing: slice(false, {SET_CHANNEL_REFRESHING: (_, {loading}) => loading}),
    loadingPosts: slice<ById<boolean>>({}, {LOADING_POSTS: (all, {channelId, data}) => put(all, channelId, data)}),
    lastGetPosts: slice<ById<number>>(
        {},
        {RECEIVED_POSTS_FOR_CHANNEL_AT_TIME: (times, {channelId, time}) => put(times, channelId, time)},
    ),
    retryFailed: slice(false, {
        SET_CHANNEL_RETRY_FAILED: (_, {failed}) => failed,
        // Either kind of successful load clears the failure.
        GET_POSTS_SUCCESS: () => false,
        GET_POSTS_SINCE_SUCCESS: () => false,
    }),
    loadMorePostsVisible: slice(true, {
        SELECT_CHANNEL: () => true,
        SET_LOAD_MORE_POSTS_VISIBLE: (_, {data}) => data,
    }),
    lastChannelViewTime: slice<ById<number>>(
        {},
        {
            SELECT_CHANNEL: keepOpen,
            POST_UNREAD_SUCCESS: (times, {data}) => put(times, data.channelId, data.lastViewedAt),
            // Compares with undefined, so that a time of 0 is stored too.
            SET_UNREAD_MSG_COUNT: (times, {data}) =>
                data?.viewedAt === undefined ? times : put(times, data.channelId, data.viewedAt),
        },
    ),
    keepChannelIdAsUnread: slice<KeptUnreadChannel | null>(null, {
        SELECT_CHANNEL: keepUnread,
        // A focused post in another channel ends the exception for the kept one.
        RECEIVED_FOCUSED_POST: (kept, {channelId}) => (kept?.id === channelId ? kept : null),
    }),
    unreadMessageCount: slice<ById<number>>(
        {},
        {
            SELECT_CHANNEL: keepOpen,
            POST_UNREAD_SUCCESS: (counts, {data}) => put(counts, data.channelId, 0),
            // The count is stored even when the payload has no `viewedAt` and the time above stays
            // as it was.
            SET_UNREAD_MSG_COUNT: (counts, {data}) => (data ? put(counts, data.channelId, data.count) : counts),
        },
    ),
});
