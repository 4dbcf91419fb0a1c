import {currentAppState} from '@platform/app_state';
import {isOnline} from '@platform/network';
import {findPosts, oldestTime} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import {perServices} from '@/services';
import {canViewMyChannel} from '@/store/selectors/channels/channel_browsing';
import {getMyChannelMember} from '@/store/selectors/channels/channels';
import {isManuallyUnread} from '@/store/selectors/channels/unread_counts';
import {getCurrentChannelId, getCurrentTeamId} from '@/store/selectors/current';
import {getAllPosts, getPostIdsInChannel, isUnreadSince} from '@/store/selectors/posts/posts';
import {getVisibleChannelId} from '@/store/selectors/threads';
import type {Thunk} from '@/store/store';
import {loadedTeamsOf} from './loaded_teams';

export const openedChannelOf = perServices('opened channel', () => ({
    /** The channel opened last since the app started. The current channel in the store may date from an earlier run. */
    id: '',
    /** The current channel if the store has its newest posts. Otherwise "", or the channel that was open before. */
    loadedId: '',
    /** Whether its list is at the newest end, where it follows new posts. */
    isAtEnd: true,
    /** The root posts of the threads whose newest replies the user sees. */
    threadsInView: new Set<string>(),
}));

/** Whether the user has opened the current channel since the app started, and can still view it. */
export const isCurrentChannelOpen = (): Thunk<boolean> => (_dispatch, getState, services) => {
    const channelId = getCurrentChannelId(getState());
    return channelId === openedChannelOf(services).id && canViewMyChannel(getState(), channelId);
};

/**
 * Whether the list of the open channel shows its newest posts: it is at the newest end, in a visible app, and no post is
 * missing. After a reconnect, the app also has to know what was read on other devices. Another screen may cover the list.
 */
export const seesNewestPosts =
    (channelId: string): Thunk<boolean> =>
    (_dispatch, getState, services) => {
        const {loadedId, isAtEnd} = openedChannelOf(services);
        return (
            isAtEnd &&
            channelId === loadedId &&
            (loadedTeamsOf(services).has(getCurrentTeamId(getState())) || !isOnline()) &&
            currentAppState() === 'active'
        );
    };

/** Whether the newest posts of the channel are on the screen. */
export const isChannelInView =
    (channelId: string): Thunk<boolean> =>
    (dispatch, getState) =>
        channelId === getVisibleChannelId(getState()) && dispatch(seesNewestPosts(channelId));

/** Whether the user reads the channel, and new posts there as soon as they arrive. */
export const isChannelBeingRead =
    (channelId: string): Thunk<boolean> =>
    (dispatch, getState) =>
        dispatch(isChannelInView(channelId)) &&
        !isManuallyUnread(getState(), channelId) &&
        dispatch(isCurrentChannelOpen());

/**
 * Returns the unread posts of the open channel if the user sees all of them in a thread. With collapsed threads, replies
 * don't count in the channel.
 */
export const getUnreadInThread =
    (channelId: string): Thunk<PostRecord[]> =>
    (_dispatch, getState, services) => {
        const state = getState();
        const {loadedId, threadsInView} = openedChannelOf(services);
        if (!threadsInView.size || channelId !== loadedId || isManuallyUnread(state, channelId)) {
            return [];
        }
        const posts = getAllPosts(state);
        const ids = getPostIdsInChannel(state, channelId) ?? [];
        const seenUntil = getMyChannelMember(state, channelId)?.last_viewed_at ?? 0;
        const unread = findPosts(posts, ids).filter(post => isUnreadSince(state, post, seenUntil));
        // If a read post is loaded, all unread ones are, too.
        const hasReadPosts = oldestTime(posts, ids) <= seenUntil;
        return hasReadPosts && unread.every(({root_id}) => threadsInView.has(root_id)) ? unread : [];
    };
