import {type AsyncAction, tellFailure} from '@/actions/server_call';
import {buildPreference, deletePreferences, savePreferences} from '@/actions/users/preferences';
import {analytics} from '@/analytics';
import {Preferences} from '@/model/settings/preferences';
import {getCurrentUserId} from '@/store/selectors/current';

/* Each saved message is a preference of the user. */

/** Adds the post to the saved messages. Shows an alert if that fails. */
export const flagPost =
    (postId: string): AsyncAction =>
    (dispatch, getState) => {
        analytics.trackAction('action_posts_flag');
        const userId = getCurrentUserId(getState());
        const preference = buildPreference(Preferences.CATEGORY_FLAGGED_POST, userId, postId);
        return dispatch(tellFailure(savePreferences(userId, [preference]), 'mobile.post_info.flag'));
    };

/** Removes the post from the saved messages. Shows an alert if that fails. */
export const unflagPost =
    (postId: string): AsyncAction =>
    (dispatch, getState) => {
        analytics.trackAction('action_posts_unflag');
        const userId = getCurrentUserId(getState());
        const preference = buildPreference(Preferences.CATEGORY_FLAGGED_POST, userId, postId);
        return dispatch(tellFailure(deletePreferences(userId, [preference]), 'mobile.post_info.unflag'));
    };
