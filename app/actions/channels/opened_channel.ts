import {currentAppState} from '@platform/app_state';
import {isOnline} from '@platform/network';
import {perServices} from '@/services';
import {canViewMyChannel} from '@/store/selectors/channels/channel_browsing';
import {isManuallyUnread} from '@/store/selectors/channels/unread_counts';
import {getCurrentChannelId, getCurrentTeamId} from '@/store/selectors/current';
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

/** Whether the user reads the channel, and new posts there as soon as they arrive. */
export const isChannelBeingRead =
    (channelId: string): Thunk<boolean> =>
    (dispatch, getState) =>
        channelId === getVisibleChannelId(getState()) &&
        !isManuallyUnread(getState(), channelId) &&
        dispatch(seesNewestPosts(channelId)) &&
        dispatch(isCurrentChannelOpen());
