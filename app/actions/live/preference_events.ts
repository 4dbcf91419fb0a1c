/*
 * Turns preference events into records for the store, together with requests for what the
 * preferences refer to. One changed preference and a set of them share receivePreferences, which
 * also asks for the profiles of teammates whose conversations are to be shown. A set leads to the
 * flagged posts as well, and a deletion gives just its record.
 */
import {getPost as fetchPost} from '@/actions/posts/loading/load_posts';
import {getMissingProfilesByIds} from '@/actions/users/profiles';
import {type PreferenceRecord, Preferences} from '@/model/settings/preferences';
import {getPost} from '@/store/selectors/posts/posts';
import type {Consequences, EventHandler} from './events';

/** The teammates with whom preferences show a conversation. */
const shownTeammates = (preferences: PreferenceRecord[]): string[] =>
    preferences
        .filter(({category, value}) => category === Preferences.CATEGORY_DIRECT_CHANNEL_SHOW && value === 'true')
        .map(({name}) => name);

const receivePreferences = (preferences: PreferenceRecord[]): Consequences => [
    {type: 'RECEIVED_PREFERENCES', data: preferences},
    getMissingProfilesByIds(shownTeammates(preferences)),
];

export const handlePreferenceChangedEvent: EventHandler<'preference_changed'> = ({data}) =>
    receivePreferences([data.preference]);

export const handlePreferencesChangedEvent: EventHandler<'preferences_changed'> =
    ({data: {preferences}}) =>
    (_dispatch, getState) => {
        const saved = preferences.filter(({category}) => category === Preferences.CATEGORY_FLAGGED_POST);
        // The name of such a preference is the id of a post. If two are flagged and the store has
        // one, only the other is fetched.
        return [
            ...receivePreferences(preferences),
            ...saved.filter(({name}) => !getPost(getState(), name)).map(({name}) => fetchPost(name)),
        ];
    };

export const handlePreferencesDeletedEvent: EventHandler<'preferences_deleted'> = ({data}) => [
    {type: 'DELETED_PREFERENCES', data: data.preferences},
];
