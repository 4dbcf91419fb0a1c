import {closeNotifications} from '@platform/local_notifications';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import type {Thunk} from '@/store/store';

/**
 * Removes the device's notifications of a channel, or of one of its threads. With collapsed threads, a channel's
 * notifications don't include those of its threads.
 */
export const clearChannelNotifications =
    (channelId: string, rootId = ''): Thunk<Promise<void>> =>
    (_dispatch, getState) => {
        const includesThreads = !rootId && !isCollapsedThreadsEnabled(getState());
        return closeNotifications(
            ({channel_id, root_id = ''}) => channel_id === channelId && (includesThreads || root_id === rootId),
        );
    };
