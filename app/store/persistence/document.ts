import type {GlobalState} from '@/store/state';
import {isRecord} from '@/utils/records';
import {initialState} from '../initial_state';
import {LEVELS} from './parts';
import {revive} from './revive';

/** The tree as it comes from the device. */
export type PersistedTree = Partial<GlobalState>;

/** Marks fields of the tree; "*" stands for every entry of a map. */
type Marks<T> = {[Field in keyof T]?: true | Marks<T[Field]>};

const token = {'*': {token: true}} as const;

/** Secrets, and what only holds as long as the app runs or is asked for at each start. */
const unwritten: Marks<GlobalState> = {
    device: true,
    requests: true,
    _persist: true,
    entities: {
        typing: true,
        calls: true,
        // Each start asks for the counts anew.
        channels: {countedPosts: true},
        emojis: {nonExistentEmoji: true},
        search: {isSearchingTerm: true, isSearchGettingMore: true},
        integrations: {commands: token, systemCommands: token},
        users: {statuses: true, isManualStatus: true, myUserAccessTokens: token},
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

const writtenSlices = (Object.keys(initialState) as Array<keyof GlobalState>).filter(name => unwritten[name] !== true);

const trimmed = new WeakMap<object, Record<string, unknown>>();

function omit(record: Record<string, unknown>, marks: Record<string, unknown>): Record<string, unknown> {
    const known = trimmed.get(record);
    if (known) {
        return known;
    }
    const kept: Record<string, unknown> = {};
    for (const [field, value] of Object.entries(record)) {
        const mark = marks['*'] ?? marks[field];
        if (mark !== true) {
            kept[field] = isRecord(mark) && isRecord(value) ? omit(value, mark) : value;
        }
    }
    trimmed.set(record, kept);
    return kept;
}

/** The tree without what is not written. What did not change in it stays the same object. */
export const toDocument = (state: object): Record<string, unknown> => omit({...state}, unwritten);

/** Whether a change of the tree concerns nothing that is written. It runs with every change, and makes no copy. */
export const isSameDocument = (
    before: unknown,
    after: unknown,
    marks: Record<string, unknown> = unwritten,
    levels = LEVELS,
): boolean =>
    before === after ||
    (levels > 0 &&
        isRecord(before) &&
        isRecord(after) &&
        Object.keys(before).every(name => {
            const mark = marks[name];
            return mark === true || isSameDocument(before[name], after[name], isRecord(mark) ? mark : {}, levels - 1);
        }));

/** Whatever is stored: what can be read of it, slice by slice. */
export function fromDocument(stored: unknown): PersistedTree | undefined {
    if (!isRecord(stored)) {
        return undefined;
    }
    const found = writtenSlices.filter(name => name in stored);
    return Object.fromEntries(found.map(name => [name, revive(initialState[name], stored[name])]));
}
