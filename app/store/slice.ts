import type {Action, ActionOf, ActionType} from './actions';

/** `Context` is what a reducer needs to know beside its own state. */
export type Reducer<S, Context extends unknown[] = []> = (
    state: S | undefined,
    action: Action,
    ...context: Context
) => S;

/** One small function per action that the slice knows; each returns the given state itself when nothing changed. */
export type Handlers<S, Context extends unknown[] = []> = {
    [T in ActionType]?: (state: S, action: ActionOf<T>, ...context: Context) => S;
};

export function slice<S, Context extends unknown[] = []>(
    initial: S,
    handlers: Handlers<S, Context>,
): Reducer<S, Context> {
    return (state = initial, action, ...context) => {
        const handler = handlers[action.type] as ((state: S, action: Action, ...context: Context) => S) | undefined;
        return handler ? handler(state, action, ...context) : state;
    };
}

/** Reducers side by side, one a key. Keys without a reducer are dropped. */
export function combine<S extends object, Context extends unknown[] = []>(
    reducers: {[K in keyof S]-?: Reducer<S[K], Context>},
): Reducer<S, Context> {
    const keys = Object.keys(reducers) as Array<keyof S>;
    return (state, action, ...context) => {
        const next = {} as S;
        let changed = !state || Object.keys(state).length !== keys.length;
        for (const key of keys) {
            next[key] = reducers[key](state?.[key], action, ...context);
            changed ||= next[key] !== state?.[key];
        }
        return changed ? next : (state as S);
    };
}
