import {createContext, type ReactNode, useContext, useLayoutEffect, useReducer, useState} from 'react';
import {createTree, type Field, type Reader} from './fields';
import type {GlobalState} from './state';
import type {AppDispatch, AppStore} from './store';

type Selector<T> = (state: GlobalState) => T;
type Equality<T> = (a: T, b: T) => boolean;

/** The store as components know it: whoever has read a field hears when it changes, and of nothing else. */
class Source {
    readonly tree = createTree();
    /** Grows with each change of the store that somebody has seen. */
    version = 0;
    private latest: GlobalState;
    /** Those who have read what is out of date. They are told when the store tells its news. */
    private readonly due = new Set<() => void>();

    constructor(readonly store: AppStore) {
        this.latest = store.getState();
    }

    look(): GlobalState {
        const state = this.store.getState();
        if (state !== this.latest) {
            this.tree.findListeners(this.latest, state, this.due);
            this.latest = state;
            this.version++;
        }
        return state;
    }

    private readonly tell = () => {
        this.look();
        const listeners = [...this.due];
        this.due.clear();
        for (const listener of listeners) {
            listener();
        }
    };

    follow(): () => void {
        // What came first may have changed something already.
        this.tell();
        return this.store.subscribe(this.tell);
    }
}

/** What a component takes from the store. */
class Reading<T> implements Reader {
    private value?: T;
    private version = -1;
    private selector?: Selector<T>;
    private isSame: Equality<T> = Object.is;
    private readonly fields = new Set<Field>();
    private isFollowing = false;

    constructor(
        private readonly source: Source,
        private readonly draw: () => void,
    ) {}

    read(selector: Selector<T>, isSame: Equality<T>): T {
        this.isSame = isSame;
        const state = this.source.look();
        if (selector !== this.selector || this.version !== this.source.version) {
            const value = this.source.tree.select(state, selector, this);
            this.value = this.selector && isSame(this.value as T, value) ? this.value : value;
            this.selector = selector;
            this.version = this.source.version;
        }
        return this.value as T;
    }

    note(field: Field): void {
        if (!this.fields.has(field)) {
            this.fields.add(field);
            if (this.isFollowing) {
                field.listeners.add(this.update);
            }
        }
    }

    private readonly update = () => {
        const before = this.value;
        try {
            if (!this.isFollowing || (this.selector && this.read(this.selector, this.isSame) === before)) {
                return;
            }
        } catch {
            // It may ask for something that is gone, as the component will be. Otherwise it fails again as it is drawn.
        }
        this.draw();
    };

    follow(): () => void {
        this.isFollowing = true;
        for (const field of this.fields) {
            field.listeners.add(this.update);
        }
        this.update();
        return () => {
            this.isFollowing = false;
            for (const field of this.fields) {
                field.listeners.delete(this.update);
            }
        };
    }
}

const SourceContext = createContext<Source | undefined>(undefined);

function useSource(): Source {
    const source = useContext(SourceContext);
    if (!source) {
        throw new Error('There is no store around this component.');
    }
    return source;
}

/** Gives a store to all components in it. */
export function StoreProvider({store, children}: {store: AppStore; children: ReactNode}) {
    const [source] = useState(() => new Source(store));
    useLayoutEffect(() => source.follow(), [source]);
    return <SourceContext.Provider value={source}>{children}</SourceContext.Provider>;
}

export const useStore = (): AppStore => useSource().store;

export const useDispatch = (): AppDispatch => useStore().dispatch;

/**
 * What the selector finds, which draws the component anew when it is no longer the same. It is asked again when a field
 * changes that it has read: what depends on the clock needs a timer. It gives fields or what it makes of them, never a
 * whole slice, whose later changes nobody would hear of.
 */
export function useSelector<T>(selector: Selector<T>, isSame: Equality<T> = Object.is): T {
    const source = useSource();
    const [, draw] = useReducer((count: number) => count + 1, 0);
    const [reading] = useState(() => new Reading<T>(source, draw as () => void));
    const value = reading.read(selector, isSame);
    useLayoutEffect(() => reading.follow(), [reading]);
    return value;
}
