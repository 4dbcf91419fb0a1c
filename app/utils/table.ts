/** Rows in a table, and buckets in a row: among fifty thousand entries a bucket holds a dozen. */
const WIDTH = 64;

type Bucket<V> = Map<string, V>;
type Rows<V> = Bucket<V>[][];

/** So many letters tell keys apart: ids are random, and those that begin alike end in a time. */
const LETTERS = 4;

/** Spreads keys over places. Servers may leave out an id that the types promise: it has a place too. */
export function placeOf(key: string | undefined, places: number): number {
    const length = key?.length ?? 0;
    let sum = 0;
    for (let index = Math.max(0, length - LETTERS); index < length; index += 1) {
        sum = sum * 31 + (key?.charCodeAt(index) ?? 0);
    }
    return sum % places;
}

/** What may be changed at an index: a copy, made the first time, of what stands there in the `shared` list as well. */
function own<T>(list: T[], shared: T[] | undefined, index: number, copy: (item?: T) => T): T {
    const item = list[index];
    if (item && item !== shared?.[index]) {
        return item;
    }
    const copied = copy(item);
    list[index] = copied;
    return copied;
}

/** A set of keys, or a map that has them. */
export type Keys = Pick<ReadonlyMap<string, unknown>, 'has' | 'keys' | 'size'>;

/** What can be asked of a table by those who only look entries up. */
export interface Lookup<V> {
    get: (key: string) => V | undefined;
}

export interface Pickable<V> extends Lookup<V> {
    /** The entries that there are under these keys. */
    pick: (keys: Keys) => Map<string, V>;
}

/** Whether two rows hold the same under these keys. */
function isSameRow<V>(row: Bucket<V>[] = [], other: Bucket<V>[] = [], keys: Keys): boolean {
    for (let index = 0; index < WIDTH; index += 1) {
        const bucket = row[index];
        const before = other[index];
        if (bucket !== before) {
            for (const key of [...(bucket?.keys() ?? []), ...(before?.keys() ?? [])]) {
                if (keys.has(key) && bucket?.get(key) !== before?.get(key)) {
                    return false;
                }
            }
        }
    }
    return true;
}

/**
 * A map that grows with use: posts, users. Like the records of the store it never changes: what changes it gives another
 * table, or the same one when nothing is new. One new entry costs the same among a thousand and among fifty thousand,
 * where copying a plain record costs milliseconds. Its order is not that of insertion.
 */
export class Table<V> implements Pickable<V>, Iterable<[string, V]> {
    size = 0;
    private rows: Rows<V> = [];
    /** The rows of the table that this one comes from, for as long as it is being changed. */
    private shared?: Rows<V>;

    get(key: string): V | undefined {
        const place = placeOf(key, WIDTH * WIDTH);
        return this.rows[Math.floor(place / WIDTH)]?.[place % WIDTH]?.get(key);
    }

    has(key: string): boolean {
        return this.get(key) !== undefined;
    }

    /** Looking up a key costs as much as passing over two entries, so a short table is walked through. */
    pick(keys: Keys): Map<string, V> {
        const picked = new Map<string, V>();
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

    /**
     * Whether it holds the same under these keys as a table that it comes from. The two share most of their rows, so that
     * many keys are sooner compared by what changed in the others. A row is taken for eight look-ups.
     */
    isSameAt(keys: Keys, before: Table<V>): boolean {
        const changed: number[] = [];
        for (let index = 0; index < WIDTH; index += 1) {
            if (this.rows[index] !== before.rows[index]) {
                changed.push(index);
            }
        }
        return changed.length * 8 < keys.size
            ? changed.every(index => isSameRow(this.rows[index], before.rows[index], keys))
            : [...keys.keys()].every(key => this.get(key) === before.get(key));
    }

    set(key: string, value: V): Table<V> {
        return this.get(key) === value ? this : this.write(key, bucket => bucket.set(key, value));
    }

    /** Changes what is stored, or `initial` when nothing is. */
    update(key: string, initial: V, change: (value: V) => V): Table<V> {
        const stored = this.get(key) ?? initial;
        const next = change(stored);
        return next === stored ? this : this.set(key, next);
    }

    delete(key: string): Table<V> {
        return this.has(key) ? this.write(key, bucket => bucket.delete(key)) : this;
    }

    /** Makes many changes at once: the table that `change` gets does change. */
    withMutations(change: (next: Table<V>) => void): Table<V> {
        const next = new Table<V>();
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

    /**
     * Finds the values that pass a test, in one table after another. A table shares most rows with the one before it,
     * which are not looked through again.
     */
    static finder<V>(test: (value: V) => boolean): (table: Table<V>) => V[] {
        let known: Rows<V> = [];
        let found: V[][] = [];
        return ({rows}) => {
            const before = found;
            found = [];
            for (let index = 0; index < rows.length; index += 1) {
                const row = rows[index] ?? [];
                found[index] =
                    (row === known[index] && before[index]) || row.flatMap(bucket => [...bucket.values()].filter(test));
            }
            known = rows;
            return found.flat();
        };
    }

    private list<T>(take: (value: V, key: string) => T): T[] {
        const items: T[] = [];
        this.forEach((value, key) => {
            items.push(take(value, key));
        });
        return items;
    }

    private write(key: string, change: (bucket: Bucket<V>) => void): Table<V> {
        const {shared} = this;
        if (!shared) {
            return this.withMutations(next => next.write(key, change));
        }
        if (this.rows === shared) {
            this.rows = shared.slice();
        }
        const place = placeOf(key, WIDTH * WIDTH);
        const index = Math.floor(place / WIDTH);
        const row = own(this.rows, shared, index, stored => stored?.slice() ?? []);
        const bucket = own(row, shared[index], place % WIDTH, stored => new Map(stored));
        const {size} = bucket;
        change(bucket);
        this.size += bucket.size - size;
        return this;
    }
}

export const table = <V>(entries: Record<string, V> | Iterable<[string, V]> = {}): Table<V> =>
    new Table<V>().withMutations(next => {
        for (const [key, value] of Symbol.iterator in entries ? entries : Object.entries(entries)) {
            next.set(key, value);
        }
    });

export const isTable = (value: unknown): value is Table<unknown> => value instanceof Table;

export const dropWhere = <V>(entries: Table<V>, test: (value: V, key: string) => boolean): Table<V> =>
    entries.withMutations(next => {
        entries.forEach((value, key) => {
            if (test(value, key)) {
                next.delete(key);
            }
        });
    });
