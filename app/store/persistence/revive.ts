import type {EntitiesState} from '@/store/state';
import {type ImmutableMap, immutableMap, isImmutableMap} from '@/utils/immutable_map';
import {isRecord} from '@/utils/records';

/** The names of the fields of `EntitiesState` that map ids to this type of value. */
type MapsOf<Value> = {
    [Part in keyof EntitiesState]: {
        [Field in keyof EntitiesState[Part]]: EntitiesState[Part][Field] extends
            | Record<string, Value>
            | ImmutableMap<Value>
            ? Field
            : never;
    }[keyof EntitiesState[Part]];
}[keyof EntitiesState];

const NO_IDS = new Set<string>();
const NO_ITEMS: never[] = [];

/** Maps whose entries are sets or lists, with the value that replaces a damaged entry. */
const emptyEntries: Record<MapsOf<Set<string>>, typeof NO_IDS> & Record<MapsOf<unknown[]>, typeof NO_ITEMS> = {
    channelsInTeam: NO_IDS,
    profilesInChannel: NO_IDS,
    profilesInTeam: NO_IDS,
    profilesNotInChannel: NO_IDS,
    profilesNotInTeam: NO_IDS,
    fileIdsByPostId: NO_ITEMS,
    matches: NO_ITEMS,
    orderByTeam: NO_ITEMS,
    pinned: NO_ITEMS,
    postsInChannel: NO_ITEMS,
    postsInThread: NO_ITEMS,
    recent: NO_ITEMS,
    threadsInTeam: NO_ITEMS,
};

const isPresent = (value: unknown) => value !== null && value !== undefined;

const reviveEntries = (stored: Record<string, unknown>, field: string): Array<[string, unknown]> => {
    const empty = emptyEntries[field as keyof typeof emptyEntries] as unknown;
    const entries = Object.entries(stored).filter(([, entry]) => isPresent(entry));
    return empty ? entries.map(([key, entry]) => [key, reviveValue(empty, entry)]) : entries;
};

function reviveValue(initial: unknown, stored: unknown, field = ''): unknown {
    if (isImmutableMap(initial)) {
        return isRecord(stored)
            ? immutableMap(reviveEntries(stored, field))
            : isImmutableMap(stored)
              ? stored
              : initial;
    }
    if (initial instanceof Set) {
        return Array.isArray(stored) ? new Set(stored) : stored instanceof Set ? stored : initial;
    }
    if (Array.isArray(initial)) {
        return Array.isArray(stored) ? stored.filter(isPresent) : initial;
    }
    if (isRecord(initial)) {
        if (!isRecord(stored)) {
            return initial;
        }
        const revived = Object.fromEntries(reviveEntries(stored, field));
        for (const name of Object.keys(initial)) {
            revived[name] = reviveValue(initial[name], stored[name], name);
        }
        return revived;
    }
    return !isPresent(initial) || typeof stored === typeof initial ? (stored ?? initial) : initial;
}

/**
 * Turns stored JSON into state: lists become sets and records become maps where the initial state has them. Values that
 * are missing or have another type, as after an update of the app, are replaced by the initial ones.
 */
export const revive = <T>(initial: T, stored: unknown): T => reviveValue(initial, stored) as T;
