import {buildPreference, savePreferences} from '@/actions/users/preferences';
import {Preferences} from '@/model/settings/preferences';
import {getCurrentUserId} from '@/store/selectors/current';
import {getInt} from '@/store/selectors/settings/preferences';
import type {Thunk} from '@/store/store';

const VIEW_TIME_INTERVAL = 3 * 60 * 60 * 1000;

/**
 * Saves when the channel was viewed. The sidebar hides conversations that were not viewed for days, so hours will do.
 */
export const saveViewTime =
    (channelId: string): Thunk =>
    (dispatch, getState) => {
        const category = Preferences.CATEGORY_CHANNEL_APPROXIMATE_VIEW_TIME;
        const userId = getCurrentUserId(getState());
        const now = Date.now();
        if (getInt(getState(), category, channelId) < now - VIEW_TIME_INTERVAL) {
            dispatch(savePreferences(userId, [buildPreference(category, userId, channelId, String(now))]));
        }
    };
