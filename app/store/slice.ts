import {copy} from '@/utils/records';
import type {Action, ActionOf, ActionType} from './actions';

/** The payload of an action that needs none. */
export type NoData = {data?: null};

/** A reducer that can get more arguments (`Context`), such as the state of another slice. */
export interface Reducer<S, Context extends unknown[] = []> {
    (state: S | undefined, action: Action, ...context: Context): S;
    /** Whether an action can change the state. If this is missing, every action can. */
    handles?: (type: ActionType) => boolean;
}

/** One function for each action that changes a slice. It returns the same object if nothing changed. */
export type Handlers<S, Context extends unknown[] = []> = {
    [T in ActionType]?: (state: S, action: ActionOf<T>, ...context: Context) => S;
};

/**
 * Creates the reducer of a slice from its initial state and its handlers:
 *
 *     const emojis = slice<string[]>([], {ADD_RECENT_EMOJI: (names, {emoji}) => [emoji, ...names]});
 */
export function slice<S, Context extends unknown[] = []>(
    initial: S,
    handlers: Handlers<S, Context>,
): Reducer<S, Context> {
    const reduce: Reducer<S, Context> = (state = initial, action, ...context) => {
        const handler = handlers[action.type] as ((state: S, action: Action, ...context: Context) => S) | undefined;
        return handler ? handler(state, action, ...context) : state;
    };
    reduce.handles = type => type in handlers;
    return reduce;
}

/**
 * Combines reducers into one for a record, as in Redux, with three differences: the reducers can get a `Context`,
 * only those that handle an action are called, and fields without a reducer are dropped.
 */
export function combineReducers<S extends object, Context extends unknown[] = []>(
    reducers: {[K in keyof S]-?: Reducer<S[K], Context>},
): Reducer<S, Context> {
    const keys = Object.keys(reducers) as Array<keyof S>;
    const keysByType = new Map<ActionType, Array<keyof S>>();
    function findHandlingKeys(type: ActionType) {
        let found = keysByType.get(type);
        if (!found) {
            found = keys.filter(key => reducers[key].handles?.(type) ?? true);
            keysByType.set(type, found);
        }
        return found;
    }

    /** The last result. It has all fields, so there is no need to check it. */
    let lastState: S | undefined;
    const reduce: Reducer<S, Context> = (state, action, ...context) => {
        const isComplete = state && (state === lastState || Object.keys(state).length === keys.length);
        const base: Partial<S> = isComplete ? state : {};
        let next = base;
        for (const key of isComplete ? findHandlingKeys(action.type) : keys) {
            const value = reducers[key](state?.[key], action, ...context);
            if (value !== base[key]) {
                next = next === base ? copy(base) : next;
                next[key] = value;
            }
        }
        lastState = next as S;
        return lastState;
    };
    reduce.handles = type => findHandlingKeys(type).length > 0;
    return reduce;
}
