import {isRecord} from '@/utils/records';
import type {GlobalState} from './state';

type Listener = () => void;

/** Takes note of what is read while it looks. */
export interface Reader {
    note: (field: Field) => void;
}

let reader: Reader | undefined;

/** A place in the tree, and whoever wants to know when what stands there changes. */
export class Field implements ProxyHandler<object> {
    readonly listeners = new Set<Listener>();
    private record: object = {};
    private view?: object;

    constructor(
        /** How many levels of records below it are looked into. What lies deeper is read as a whole. */
        private readonly levels = 0,
        private readonly fields = new Map<PropertyKey, Field>(),
    ) {}

    private add(name: PropertyKey): Field {
        const field = new Field(Math.max(0, this.levels - 1));
        this.fields.set(name, field);
        return field;
    }

    /** Adds those who have read something that is no longer the same. */
    findListeners(before: unknown, after: unknown, found: Set<Listener>): void {
        if (before !== after) {
            for (const listener of this.listeners) {
                found.add(listener);
            }
            for (const [name, field] of this.fields) {
                field.findListeners(before?.[name as never], after?.[name as never], found);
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
    get(_record: object, name: PropertyKey): unknown {
        const value = this.record[name as never];
        const field = this.fields.get(name) ?? this.add(name);
        return field.view && field.record === value ? field.view : field.read(value);
    }

    has(_record: object, name: PropertyKey): boolean {
        reader?.note(this.fields.get(name) ?? this.add(name));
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
