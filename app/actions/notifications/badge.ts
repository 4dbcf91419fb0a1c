import {setBadgeCount} from '@platform/badge';
import {getBadgeCount} from '@/store/selectors/channels/unread_counts';
import type {Thunk} from '@/store/store';

/** Shows the number of unread mentions on the app's icon. */
export const setBadgeCountByMentions = (): Thunk => (_dispatch, getState) => {
    setBadgeCount(Math.max(0, getBadgeCount(getState())));
};
