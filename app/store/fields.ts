import {type ImmutableMap, isImmutableMap} from '@/utils/immutable_map';
import {type ById, isRecord} from '@/utils/records';
import type {GlobalState} from './state';

type Listener = () => void;

/** Takes note of what is read while it looks. */
export interface Reader {
    note: (field: Field) => void;
}

let reader: Reader | undefined;

type EntryOf<Entries> = Entries extends ImmutableMap<infer Entry> | ById<infer Entry> ? Entry : never;

const entryOf = (entries: unknown, key: string): unknown =>
    isImmutableMap(entries) ? entries.get(key) : entries?.[key as never];

/** One entry of a field that holds many. Whoever looks it up here hears when it changes, and of no other one. */
export function lookUp<Slice, Name extends keyof Slice>(
    slice: Slice,
    name: Name,
    key: string,
): EntryOf<Slice[Name]> | undefined {
    const whole = reader;
    reader = whole && {note: field => whole.note(field.at(key))};
    const entries = slice[name];
    reader = whole;
    return entryOf(entries, key) as EntryOf<Slice[Name]> | undefined;
}

/** A place in the tree, and whoever wants to know when what stands there changes. */
export class Field implements ProxyHandler<object> {
    readonly listeners = new Set<Listener>();
    private record: object = {};
    private view?: object;

    constructor(
        /** How many levels of records below it are looked into. What lies deeper is read as a whole. */
        private readonly levels = 0,
        private readonly fields = new Map<string, Field>(),
    ) {}

    /** What stands below it under a name. */
    at(name: string): Field {
        let field = this.fields.get(name);
        if (!field) {
            field = new Field(Math.max(0, this.levels - 1));
            this.fields.set(name, field);
        }
        return field;
    }

    /** Adds those who have read something that is no longer the same. */
    findListeners(before: unknown, after: unknown, found: Set<Listener>): void {
        if (before === after) {
            return;
        }
        for (const listener of this.listeners) {
            found.add(listener);
        }
        // Thousands of entries may have been looked up. A table soon tells that none of them changed.
        if (isImmutableMap(before) && isImmutableMap(after) && after.isSameAt(this.fields, before)) {
            return;
        }
        for (const [name, field] of this.fields) {
            field.findListeners(entryOf(before, name), entryOf(after, name), found);
            // Whoever has read an entry and is yet to listen reads it again, as the store has changed.
            if (!this.levels && !field.listeners.size) {
                this.fields.delete(name);
            }
        }
    }

    /** What stands here, for somebody whose reading is noted. */
    private read(value: unknown): unknown {
        if (!(this.levels && isRecord(value))) {
            reader?.note(this);
            return value;
        }
        if (value !== this.record || !this.view) {
            this.record = value;
            this.view = new Proxy(value, this);
        }
        return this.view;
    }

    /**
     * Runs a selector on a tree. Selectors take a tree that they know for one that has not changed, and would not read it
     * again, so each gets one of its own. It holds nothing, for they also keep it.
     */
    select<T>(state: GlobalState, selector: (state: GlobalState) => T, by: Reader): T {
        reader = by;
        this.record = state;
        try {
            return selector(new Proxy<GlobalState>(Object.create(null), this));
        } finally {
            reader = undefined;
        }
    }

    /** Selectors read hundreds of fields with each change, most of them on the way to others. */
    get(_record: object, name: string): unknown {
        const value = this.record[name as never];
        const field = this.at(name);
        return field.view && field.record === value ? field.view : field.read(value);
    }

    has(_record: object, name: string): boolean {
        reader?.note(this.at(name));
        return name in this.record;
    }

    ownKeys(record: object): Array<string | symbol> {
        reader?.note(this);
        return Reflect.ownKeys(record);
    }
}

/** Slices lie in two parts of the tree, and their fields change each by itself. The rest changes seldom. */
export const createTree = () =>
    new Field(
        1,
        new Map([
            ['entities', new Field(2)],
            ['views', new Field(2)],
        ]),
    );
