import {copy} from '@/utils/records';
import type {Action, ActionOf, ActionType} from './actions';

/** What an action carries that says it all by its type. */
export type Bare = {data?: null};

/** `Context` is what a reducer needs to know beside its own state. */
export interface Reducer<S, Context extends unknown[] = []> {
    (state: S | undefined, action: Action, ...context: Context): S;
    /** Whether the action can change the state; without this, each one can. */
    answers?: (type: ActionType) => boolean;
}

/** One small function per action that the slice knows; each returns the given state itself when nothing changed. */
export type Handlers<S, Context extends unknown[] = []> = {
    [T in ActionType]?: (state: S, action: ActionOf<T>, ...context: Context) => S;
};

export function slice<S, Context extends unknown[] = []>(
    initial: S,
    handlers: Handlers<S, Context>,
): Reducer<S, Context> {
    const reduce: Reducer<S, Context> = (state = initial, action, ...context) => {
        const handler = handlers[action.type] as ((state: S, action: Action, ...context: Context) => S) | undefined;
        return handler ? handler(state, action, ...context) : state;
    };
    reduce.answers = type => type in handlers;
    return reduce;
}

/** Reducers side by side, one a key. Keys without a reducer are dropped. An action costs what answers it. */
export function combine<S extends object, Context extends unknown[] = []>(
    reducers: {[K in keyof S]-?: Reducer<S[K], Context>},
): Reducer<S, Context> {
    const keys = Object.keys(reducers) as Array<keyof S>;
    const answering = new Map<ActionType, Array<keyof S>>();
    function keysFor(type: ActionType) {
        let found = answering.get(type);
        if (!found) {
            found = keys.filter(key => reducers[key].answers?.(type) ?? true);
            answering.set(type, found);
        }
        return found;
    }

    /** The last state that was made here: it needs no look whether it is whole. */
    let made: S | undefined;
    const reduce: Reducer<S, Context> = (state, action, ...context) => {
        const isWhole = state && (state === made || Object.keys(state).length === keys.length);
        const base: Partial<S> = isWhole ? state : {};
        let next = base;
        for (const key of isWhole ? keysFor(action.type) : keys) {
            const value = reducers[key](state?.[key], action, ...context);
            if (value !== base[key]) {
                next = next === base ? copy(base) : next;
                next[key] = value;
            }
        }
        made = next as S;
        return made;
    };
    reduce.answers = type => keysFor(type).length > 0;
    return reduce;
}
