import {getAddedDmUsersIfNecessary} from '@/actions/direct_messages/load_direct_messages';
import {getPost as fetchPost} from '@/actions/posts/loading/load_posts';
import {type PreferenceRecord, Preferences} from '@/model/settings/preferences';
import {getPost} from '@/store/selectors/posts/posts';
import type {EventActions, EventHandler} from './event_types';

const receivePreferences = (preferences: PreferenceRecord[]): EventActions => [
    {type: 'RECEIVED_PREFERENCES', data: preferences},
    getAddedDmUsersIfNecessary(preferences),
];

/** Stores the preference. If it shows a direct channel, also loads its user. */
export const handlePreferenceChangedEvent: EventHandler<'preference_changed'> = ({data}) =>
    receivePreferences([data.preference]);

/** Stores the preferences, and loads newly saved posts and the users of newly shown direct channels. */
export const handlePreferencesChangedEvent: EventHandler<'preferences_changed'> =
    ({data: {preferences}}) =>
    (_dispatch, getState) => {
        const saved = preferences.filter(({category}) => category === Preferences.CATEGORY_FLAGGED_POST);
        return [
            ...receivePreferences(preferences),
            ...saved.filter(({name}) => !getPost(getState(), name)).map(({name}) => fetchPost(name)),
        ];
    };

export const handlePreferencesDeletedEvent: EventHandler<'preferences_deleted'> = ({data}) => [
    {type: 'DELETED_PREFERENCES', data: data.preferences},
];
