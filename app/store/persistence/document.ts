import type {GlobalState} from '@/store/state';
import {isRecord} from '@/utils/records';
import {initialState} from '../initial_state';
import {revive} from './revive';

/** The tree as it comes from the device. */
export type PersistedTree = Partial<GlobalState>;

/** Marks fields of the tree; "*" stands for every entry of a map. */
type Marks<T> = {[Field in keyof T]?: true | Marks<T[Field]>};

const token = {'*': {token: true}} as const;

/** Secrets, and what only holds as long as the app runs. */
const unwritten: Marks<GlobalState> = {
    device: true,
    requests: true,
    _persist: true,
    entities: {
        typing: true,
        calls: true,
        emojis: {nonExistentEmoji: true},
        search: {isSearchingTerm: true, isSearchGettingMore: true},
        integrations: {commands: token, systemCommands: token},
        users: {myUserAccessTokens: token},
    },
    views: {
        root: true,
        channel: {
            loading: true,
            refreshing: true,
            loadingPosts: true,
            retryFailed: true,
            loadMorePostsVisible: true,
        },
    },
};

export const writtenSlices = (Object.keys(initialState) as Array<keyof GlobalState>).filter(
    name => unwritten[name] !== true,
);

function omit(record: Record<string, unknown>, marks: Record<string, unknown>): Record<string, unknown> {
    const kept: Record<string, unknown> = {};
    for (const [field, value] of Object.entries(record)) {
        const mark = marks['*'] ?? marks[field];
        if (mark !== true) {
            kept[field] = isRecord(mark) && isRecord(value) ? omit(value, mark) : value;
        }
    }
    return kept;
}

/** The tree without what is not written. */
export const toDocument = (state: object): Record<string, unknown> => omit({...state}, unwritten);

/** Whatever is stored: what can be read of it, slice by slice. */
export function fromDocument(stored: unknown): PersistedTree | undefined {
    if (!isRecord(stored)) {
        return undefined;
    }
    const found = writtenSlices.filter(name => name in stored);
    return Object.fromEntries(found.map(name => [name, revive(initialState[name], stored[name])]));
}
