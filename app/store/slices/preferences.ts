import type {PreferenceRecord} from '@/model/settings/preferences';
import {toPreferenceKey} from '@/model/settings/preferences';
import type {ById} from '@/utils/records';
import {drop, putAll, sameContent} from '@/utils/records';
import {combineReducers, slice} from '../slice';

export interface PreferenceTypes {
    /** Adds or changes some preferences. */
    RECEIVED_PREFERENCES: {data?: PreferenceRecord[]};
    /** Replaces all preferences. */
    RECEIVED_ALL_PREFERENCES: {data?: PreferenceRecord[]};
    DELETED_PREFERENCES: {data: PreferenceRecord[]};
}

type Preferences = ById<PreferenceRecord>;

/** Each start receives all preferences. The stored map stays the same object when they are equal. */
function replace(stored: Preferences, list: PreferenceRecord[] = []): Preferences {
    const sent = putAll({}, list, toPreferenceKey);
    return sameContent(stored, sent) ? stored : sent;
}

export const preferences = combineReducers({
    myPreferences: slice<Preferences>(
        {},
        {
            LOGIN: (stored, {data}) => replace(stored, data.preferences),
            RECEIVED_ALL_PREFERENCES: (stored, {data}) => replace(stored, data),
            RECEIVED_PREFERENCES: (stored, {data = []}) => putAll(stored, data, toPreferenceKey),
            DELETED_PREFERENCES: (stored, {data}) => drop(stored, ...data.map(toPreferenceKey)),
        },
    ),
});
