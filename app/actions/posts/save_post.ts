import type {AsyncAction} from '@/actions/server_call';
import {buildPreference, deletePreferences, savePreferences} from '@/actions/users/preferences';
import {analytics} from '@/analytics';
import {Preferences} from '@/model/settings/preferences';
import {getCurrentUserId} from '@/store/selectors/current';

/** Adds the post to the saved messages. Each of them is a preference of the user. */
export const flagPost =
    (postId: string): AsyncAction =>
    (dispatch, getState) => {
        analytics.trackAction('action_posts_flag');
        const userId = getCurrentUserId(getState());
        return dispatch(savePreferences(userId, [buildPreference(Preferences.CATEGORY_FLAGGED_POST, userId, postId)]));
    };

export const unflagPost =
    (postId: string): AsyncAction =>
    (dispatch, getState) => {
        analytics.trackAction('action_posts_unflag');
        const userId = getCurrentUserId(getState());
        return dispatch(
            deletePreferences(userId, [buildPreference(Preferences.CATEGORY_FLAGGED_POST, userId, postId)]),
        );
    };
