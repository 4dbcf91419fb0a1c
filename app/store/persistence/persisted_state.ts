import {weakMapMemoize} from 'reselect';
import type {GlobalState} from '@/store/state';
import {isRecord} from '@/utils/records';
import {initialState} from '../initial_state';
import {revive} from './revive';

/** The state as it was stored. Slices can be missing. */
export type PersistedState = Partial<GlobalState>;

/** Marks fields of the state. "*" stands for every entry of a map. */
type FieldMarks<T> = {[Field in keyof T]?: true | FieldMarks<T[Field]>};

const token = {'*': {token: true}} as const;

/** The fields that are not stored: secrets, temporary values, and values that are loaded at each start. */
const excludedFields: FieldMarks<GlobalState> = {
    device: true,
    requests: true,
    _persist: true,
    entities: {
        typing: true,
        calls: true,
        channels: {countedPosts: true},
        emojis: {nonExistentEmoji: true},
        // The app starts without an open thread.
        posts: {selectedPostId: true, currentFocusedPostId: true},
        search: {isSearchingTerm: true, isSearchGettingMore: true, recent: true},
        integrations: {commands: token, systemCommands: token},
        users: {statuses: true, isManualStatus: true, myUserAccessTokens: token},
    },
    views: {
        root: true,
        // Stored separately, as local data.
        announcement: true,
        formTexts: true,
        recentEmojis: true,
        thread: true,
        // Holds functions.
        post: {selectedMenuAction: true},
        // The address of a file in memory.
        user: {profileImageUri: true},
        channel: {
            drafts: true,
            isCovered: true,
            loading: true,
            refreshing: true,
            loadingPosts: true,
            retryFailed: true,
            loadMorePostsVisible: true,
        },
    },
};

const persistedSlices = (Object.keys(initialState) as Array<keyof GlobalState>).filter(
    name => excludedFields[name] !== true,
);

type Fields = Record<string, unknown>;

/** Copies a record without the marked fields. Memoized, so that an unchanged record gives the same copy. */
const omitFields = weakMapMemoize((record: object, marks: Fields): Fields => {
    const kept: Fields = {};
    for (const [field, value] of Object.entries(record)) {
        const mark = marks['*'] ?? marks[field];
        if (mark !== true) {
            kept[field] = isRecord(mark) && isRecord(value) ? omitFields(value, mark) : value;
        }
    }
    return kept;
});

/** Returns the state without the fields that are not stored. Drafts and other local data are stored separately. */
export const toPersistedState = (state: GlobalState): Fields => omitFields(state, excludedFields);

/**
 * Converts what was read from the device to state. Initial values replace damaged ones. Undefined if nothing was
 * stored.
 */
export function readPersistedState(stored: unknown): PersistedState | undefined {
    if (!isRecord(stored)) {
        return undefined;
    }
    const found = persistedSlices.filter(name => name in stored);
    return Object.fromEntries(found.map(name => [name, revive(initialState[name], stored[name])]));
}
