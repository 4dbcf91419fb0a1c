import {weakMapMemoize} from 'reselect';
import type {GlobalState} from '@/store/state';
import {isRecord} from '@/utils/records';
import {initialState} from '../initial_state';
import {revive} from './revive';

/** The tree as it was stored. */
export type PersistedTree = Partial<GlobalState>;

/** Marks fields of the tree; "*" stands for every entry of a map. */
type Marks<T> = {[Field in keyof T]?: true | Marks<T[Field]>};

const token = {'*': {token: true}} as const;

/** The fields that are not stored: secrets, and values that are loaded at each start or hold only while the app runs. */
const unwritten: Marks<GlobalState> = {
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
        recentEmojis: true,
        thread: true,
        channel: {
            drafts: true,
            loading: true,
            refreshing: true,
            loadingPosts: true,
            retryFailed: true,
            loadMorePostsVisible: true,
        },
    },
};

const writtenSlices = (Object.keys(initialState) as Array<keyof GlobalState>).filter(name => unwritten[name] !== true);

type Fields = Record<string, unknown>;

/** Copies a record without the marked fields. The same record gives the same copy, so that changes are found quickly. */
const omit = weakMapMemoize((record: object, marks: Fields): Fields => {
    const kept: Fields = {};
    for (const [field, value] of Object.entries(record)) {
        const mark = marks['*'] ?? marks[field];
        if (mark !== true) {
            kept[field] = isRecord(mark) && isRecord(value) ? omit(value, mark) : value;
        }
    }
    return kept;
});

/** Returns the tree without the fields that are not stored. */
export const toDocument = (state: GlobalState): Fields => omit(state, unwritten);

/** Reads the stored slices. Initial values replace those that are damaged. */
export function fromDocument(stored: unknown): PersistedTree | undefined {
    if (!isRecord(stored)) {
        return undefined;
    }
    const found = writtenSlices.filter(name => name in stored);
    return Object.fromEntries(found.map(name => [name, revive(initialState[name], stored[name])]));
}
