import {currentAppState} from '@platform/app_state';
import {perServices} from '@/services';
import {canViewMyChannel} from '@/store/selectors/channels/channel_browsing';
import {isManuallyUnread} from '@/store/selectors/channels/unread_counts';
import {getCurrentChannelId} from '@/store/selectors/current';
import {getVisibleChannelId} from '@/store/selectors/threads';
import type {Thunk} from '@/store/store';

/**
 * `id` is the channel opened last since the app started. The current channel in the store may date from an earlier run.
 * `loadedId` is the same as the current channel once the store has its newest posts.
 */
export const openedChannelOf = perServices('opened channel', () => ({id: '', loadedId: ''}));

/** Whether the user has opened the current channel since the app started, and can still view it. */
export const isCurrentChannelOpen = (): Thunk<boolean> => (_dispatch, getState, services) => {
    const channelId = getCurrentChannelId(getState());
    return channelId === openedChannelOf(services).id && canViewMyChannel(getState(), channelId);
};

/**
 * Whether the user reads the channel, and new posts there as soon as they arrive: it is visible with its newest posts, the
 * app is in the foreground, and the user has not marked the channel as unread.
 */
export const isChannelBeingRead =
    (channelId: string): Thunk<boolean> =>
    (dispatch, getState, services) =>
        currentAppState() === 'active' &&
        channelId === getVisibleChannelId(getState()) &&
        channelId === openedChannelOf(services).loadedId &&
        !isManuallyUnread(getState(), channelId) &&
        dispatch(isCurrentChannelOpen());
