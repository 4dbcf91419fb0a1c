/*
 * Turns changed and deleted preferences into store actions, plus the loads that newly shown
 * content needs. A single change and a list of changes share one path, and the handlers return
 * their actions for the caller to dispatch.
 */
import {getAddedDmUsersIfNecessary} from '@/actions/direct_messages/load_direct_messages';
import {getPost as fetchPost} from '@/actions/posts/loading/load_posts';
import {withoutChanging} from '@/actions/users/preferences';
import {type PreferenceRecord, Preferences} from '@/model/settings/preferences';
import {getPost} from '@/store/selectors/posts/posts';
import type {Thunk} from '@/store/store';
import type {EventActions, EventHandler} from './event_types';

/**
 * The users are looked up from the preferences as received, not from the result of
 * `withoutChanging`.
 */
const receivePreferences =
    (preferences: PreferenceRecord[]): Thunk<EventActions> =>
    dispatch => [
        {type: 'RECEIVED_PREFERENCES', data: dispatch(withoutChanging(preferences))},
        getAddedDmUsersIfNecessary(preferences),
    ];

/** Stores the preference. If it shows a direct channel, also loads its user. */
export const handlePreferenceChangedEvent: EventHandler<'preference_changed'> = ({data}) =>
    receivePreferences([data.preference]);

/** Stores the preferences, and loads newly saved posts and the users of newly shown direct channels. */
export const handlePreferencesChangedEvent: EventHandler<'preferences_changed'> =
    ({data: {preferences}}) =>
    (dispatch, getState) => {
        // The name of such a preference is the id of the saved post. If p1 is in the store and p2
        // isn't, only p2 is fetched.
        const saved = preferences.filter(({category}) => category === Preferences.CATEGORY_FLAGGED_POST);
        return [
            ...dispatch(receivePreferences(preferences)),
            ...saved.filter(({name}) => !getPost(getState(), name)).map(({name}) => fetchPost(name)),
        ];
    };

/**
 * One action covers the whole list, and nothing is loaded.
 */
export const handlePreferencesDeletedEvent: EventHandler<'preferences_deleted'> =
    ({data}) =>
    dispatch => [{type: 'DELETED_PREFERENCES', data: dispatch(withoutChanging(data.preferences))}];
