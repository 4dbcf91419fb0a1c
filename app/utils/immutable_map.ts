/** The number of rows in a map, and of buckets in a row. With 50,000 entries, a bucket has about 12. */
const WIDTH = 64;

type Bucket<V> = Map<string, V>;
type Rows<V> = Bucket<V>[][];

/** The number of characters at the end of a key that are hashed. Ids are random there, or end in a timestamp. */
const HASHED_LENGTH = 4;

/** Hashes a key to a number from 0 to `places`, exclusive. Accepts undefined, as servers sometimes leave out ids. */
export function placeOf(key: string | undefined, places: number): number {
    const length = key?.length ?? 0;
    let sum = 0;
    for (let index = Math.max(0, length - HASHED_LENGTH); index < length; index += 1) {
        sum = sum * 31 + (key?.charCodeAt(index) ?? 0);
    }
    return sum % places;
}

/** Returns the item at an index for changing it. One that is also in the `shared` list is replaced by a copy first. */
function getOwnItem<T>(list: T[], shared: T[] | undefined, index: number, copy: (item?: T) => T): T {
    const item = list[index];
    if (item && item !== shared?.[index]) {
        return item;
    }
    const copied = copy(item);
    list[index] = copied;
    return copied;
}

/** A set of keys, or a map that has them. */
type Keys = Pick<ReadonlyMap<string, unknown>, 'has' | 'keys' | 'size'>;

/** The part of a map that most readers need. */
export interface Lookup<V> {
    get: (key: string) => V | undefined;
}

/**
 * An immutable map for large data, such as posts and users. Each change returns a new map, or the same one if nothing
 * changes. Adding an entry takes the same time with a thousand and with 50,000 entries, while copying a plain record of
 * that size takes milliseconds. The entries are not in the order of insertion.
 */
export class ImmutableMap<V> implements Lookup<V>, Iterable<[string, V]> {
    size = 0;
    private rows: Rows<V> = [];
    /** The rows of the original map during `withMutations`. Undefined afterwards. */
    private shared?: Rows<V>;

    get(key: string): V | undefined {
        const place = placeOf(key, WIDTH * WIDTH);
        return this.rows[Math.floor(place / WIDTH)]?.[place % WIDTH]?.get(key);
    }

    has(key: string): boolean {
        return this.get(key) !== undefined;
    }

    /** Returns the entries under these keys. */
    pick(keys: Keys): Map<string, V> {
        const picked = new Map<string, V>();
        // Looking up a key costs as much as passing over two entries, so a short table is walked through.
        if (this.size < 2 * keys.size) {
            this.forEach((value, key) => {
                if (keys.has(key)) {
                    picked.set(key, value);
                }
            });
            return picked;
        }
        for (const key of keys.keys()) {
            const value = this.get(key);
            if (value !== undefined) {
                picked.set(key, value);
            }
        }
        return picked;
    }

    set(key: string, value: V): ImmutableMap<V> {
        return this.get(key) === value ? this : this.write(key, bucket => bucket.set(key, value));
    }

    /** Changes the entry under a key with a function, which gets `initial` if there is none. */
    update(key: string, initial: V, change: (value: V) => V): ImmutableMap<V> {
        const stored = this.get(key) ?? initial;
        const next = change(stored);
        return next === stored ? this : this.set(key, next);
    }

    delete(key: string): ImmutableMap<V> {
        return this.has(key) ? this.write(key, bucket => bucket.delete(key)) : this;
    }

    /** Applies many changes at once. `change` gets a copy, which its methods change in place. */
    withMutations(change: (next: ImmutableMap<V>) => void): ImmutableMap<V> {
        const next = new ImmutableMap<V>();
        next.size = this.size;
        next.rows = this.rows;
        next.shared = this.rows;
        change(next);
        next.shared = undefined;
        return next.rows === this.rows ? this : next;
    }

    forEach(visit: (value: V, key: string) => void): void {
        this.rows.forEach(row => {
            row.forEach(bucket => {
                bucket.forEach(visit);
            });
        });
    }

    keys(): string[] {
        return this.list((_value, key) => key);
    }

    values(): V[] {
        return this.list(value => value);
    }

    [Symbol.iterator](): Iterator<[string, V]> {
        return this.list((value, key): [string, V] => [key, value]).values();
    }

    toJSON(): Record<string, V> {
        return Object.fromEntries(this);
    }

    /** Returns the entries that are not in an earlier version of the map. Passes over all that both versions share. */
    changesSince({rows}: ImmutableMap<V>): [string, V][] {
        const changes: [string, V][] = [];
        this.rows.forEach((row, index) => {
            const rowBefore = rows[index];
            if (row === rowBefore) {
                return;
            }
            row.forEach((bucket, place) => {
                const before = rowBefore?.[place];
                if (bucket === before) {
                    return;
                }
                bucket.forEach((value, key) => {
                    if (value !== before?.get(key)) {
                        changes.push([key, value]);
                    }
                });
            });
        });
        return changes;
    }

    /**
     * Returns a function that finds the values that pass a test. When it is called with a changed map, it tests only
     * the values that have changed. The test also gets the other arguments of the call.
     */
    static finder<V, Context extends unknown[] = []>(
        test: (value: V, ...context: Context) => boolean,
    ): (map: ImmutableMap<V>, ...context: Context) => V[] {
        let last = new ImmutableMap<V>();
        const found = new Map<string, V>();
        return (map, ...context) => {
            for (const [key, value] of found) {
                if (map.get(key) !== value) {
                    found.delete(key);
                }
            }
            for (const [key, value] of map.changesSince(last)) {
                if (test(value, ...context)) {
                    found.set(key, value);
                }
            }
            last = map;
            return [...found.values()];
        };
    }

    private list<T>(take: (value: V, key: string) => T): T[] {
        const items: T[] = [];
        this.forEach((value, key) => {
            items.push(take(value, key));
        });
        return items;
    }

    private write(key: string, change: (bucket: Bucket<V>) => void): ImmutableMap<V> {
        const {shared} = this;
        if (!shared) {
            return this.withMutations(next => next.write(key, change));
        }
        if (this.rows === shared) {
            this.rows = shared.slice();
        }
        const place = placeOf(key, WIDTH * WIDTH);
        const index = Math.floor(place / WIDTH);
        const row = getOwnItem(this.rows, shared, index, stored => stored?.slice() ?? []);
        const bucket = getOwnItem(row, shared[index], place % WIDTH, stored => new Map(stored));
        const {size} = bucket;
        change(bucket);
        this.size += bucket.size - size;
        return this;
    }
}

export const immutableMap = <V>(entries: Record<string, V> | Iterable<[string, V]> = {}): ImmutableMap<V> =>
    new ImmutableMap<V>().withMutations(next => {
        for (const [key, value] of Symbol.iterator in entries ? entries : Object.entries(entries)) {
            next.set(key, value);
        }
    });

export const isImmutableMap = (value: unknown): value is ImmutableMap<unknown> => value instanceof ImmutableMap;

/** Removes the entries that pass a test. */
export const dropWhere = <V>(entries: ImmutableMap<V>, test: (value: V, key: string) => boolean): ImmutableMap<V> =>
    entries.withMutations(next => {
        entries.forEach((value, key) => {
            if (test(value, key)) {
                next.delete(key);
            }
        });
    });
