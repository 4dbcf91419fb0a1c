import type {AsyncAction} from '@/actions/server_call';
import {buildPreference, deletePreferences, saveSetting} from '@/actions/users/preferences';
import {analytics} from '@/analytics';
import {Preferences} from '@/model/settings/preferences';
import {getCurrentUserId} from '@/store/selectors/current';

/** Adds the post to the saved messages. Each of them is a preference of the user. Shows an alert if that fails. */
export const flagPost =
    (postId: string): AsyncAction =>
    dispatch => {
        analytics.trackAction('action_posts_flag');
        return dispatch(saveSetting(Preferences.CATEGORY_FLAGGED_POST, postId, 'true'));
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
