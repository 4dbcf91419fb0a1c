import {drop, putAll, sameContent} from '../records';
import {keyOfPreference} from '../selectors/preferences';
import {combine, slice} from '../slice';
import type {PreferenceRecord} from '../types/general';
import type {ById} from '../types/state';

type Preferences = ById<PreferenceRecord>;

/** Each start brings all preferences, which are seldom other than the stored ones. */
function replace(stored: Preferences, list: PreferenceRecord[] = []): Preferences {
    const sent = putAll({}, list, keyOfPreference);
    return sameContent(stored, sent) ? stored : sent;
}

export const preferences = combine({
    myPreferences: slice<Preferences>(
        {},
        {
            LOGIN: (stored, {data}) => replace(stored, data.preferences),
            RECEIVED_ALL_PREFERENCES: (stored, {data}) => replace(stored, data),
            RECEIVED_PREFERENCES: (stored, {data = []}) => putAll(stored, data, keyOfPreference),
            DELETED_PREFERENCES: (stored, {data}) => drop(stored, ...data.map(keyOfPreference)),
        },
    ),
});
