import {getAddedDmUsersIfNecessary} from '@/actions/channels/channel_records';
import {getPost as fetchPost} from '@/actions/posts/post_loading';
import {handleCRTPreferenceChange} from '@/actions/users/preferences';
import type {PreferenceRecord} from '@/model/settings/preferences';
import {Preferences} from '@/model/settings/preferences';
import {getPost} from '@/store/selectors/posts';
import type {Thunk} from '@/store/store';
import type {Consequences, EventHandler} from './events';

/** Another choice of how replies are shown lets the app begin anew, and is stored on the way there. */
const receivePreferences =
    (preferences: PreferenceRecord[]): Thunk<Promise<Consequences>> =>
    async dispatch => {
        const {data: beginsAnew} = await dispatch(handleCRTPreferenceChange(preferences));
        return beginsAnew
            ? []
            : [
                  {type: 'RECEIVED_PREFERENCES', data: preferences},
                  ...(await dispatch(getAddedDmUsersIfNecessary(preferences))),
              ];
    };

export const handlePreferenceChangedEvent: EventHandler<'preference_changed'> =
    ({data}) =>
    dispatch =>
        dispatch(receivePreferences([data.preference]));

export const handlePreferencesChangedEvent: EventHandler<'preferences_changed'> =
    ({data: {preferences}}) =>
    async (dispatch, getState) => {
        const saved = preferences.filter(({category}) => category === Preferences.CATEGORY_FLAGGED_POST);
        return [
            ...(await dispatch(receivePreferences(preferences))),
            ...saved.filter(({name}) => !getPost(getState(), name)).map(({name}) => fetchPost(name)),
        ];
    };

export const handlePreferencesDeletedEvent: EventHandler<'preferences_deleted'> = ({data}) => [
    {type: 'DELETED_PREFERENCES', data: data.preferences},
];
