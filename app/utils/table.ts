import {hashCode} from '@/utils/hash_code';

/** Rows in a table, and buckets in a row: among fifty thousand entries a bucket holds a dozen. */
const WIDTH = 64;

type Bucket<V> = Map<string, V>;
type Rows<V> = Bucket<V>[][];

/** Servers may leave out an id that the types promise: it has a place too, where nothing is found. */
const placeOf = (key: string): number => hashCode(key || '') & (WIDTH * WIDTH - 1);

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

/** What can be asked of a table by those who only look entries up. */
export interface Lookup<V> {
    get: (key: string) => V | undefined;
}

/**
 * A map that grows with use: posts, users. Like the records of the store it never changes: what changes it gives another
 * table, or the same one when nothing is new. One new entry costs the same among a thousand and among fifty thousand,
 * where copying a plain record costs milliseconds. Its order is not that of insertion.
 */
export class Table<V> implements Lookup<V>, Iterable<[string, V]> {
    size = 0;
    private rows: Rows<V> = [];
    /** The rows of the table that this one comes from, for as long as it is being changed. */
    private shared?: Rows<V>;

    get(key: string): V | undefined {
        const place = placeOf(key);
        return this.rows[Math.floor(place / WIDTH)]?.[place % WIDTH]?.get(key);
    }

    has(key: string): boolean {
        return this.get(key) !== undefined;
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
     * Finds the values that pass a test, in one table after another. A table shares most rows with those before it, and
     * no row is looked through twice.
     */
    static finder<V>(test: (value: V) => boolean): (table: Table<V>) => V[] {
        const known = new WeakMap<Bucket<V>[], V[]>();
        const findInRow = (row: Bucket<V>[]): V[] => {
            let found = known.get(row);
            if (!found) {
                found = row.flatMap(bucket => [...bucket.values()].filter(test));
                known.set(row, found);
            }
            return found;
        };
        return ({rows}) => rows.flatMap(findInRow);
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
        const place = placeOf(key);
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
