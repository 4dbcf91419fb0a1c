import {closeNotifications} from '@platform/local_notifications';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import type {Thunk} from '@/store/store';

/**
 * Takes back the device's notifications of a channel that the user has read, or of one of its threads. Where threads
 * are read apart, a channel leaves theirs alone.
 */
export const clearChannelNotifications =
    (channelId: string, rootId = ''): Thunk<Promise<void>> =>
    (_dispatch, getState) => {
        const takesAll = !rootId && !isCollapsedThreadsEnabled(getState());
        return closeNotifications(
            ({channel_id, root_id = ''}) => channel_id === channelId && (takesAll || root_id === rootId),
        );
    };
