import {createContext, useContext, useState} from 'react';

/** The values of `useRowState` on a screen. They last as long as the screen is open. */
export const RowStates = createContext<Map<string, unknown>>(new Map());

/** Like `useState`, for the rows of long lists, which are removed while they are out of view. */
export function useRowState<T>(key: string, initial: T): [T, (value: T) => void] {
    const states = useContext(RowStates);
    const [value, setValue] = useState(() => (states.has(key) ? (states.get(key) as T) : initial));
    const change = (next: T) => {
        states.set(key, next);
        setValue(next);
    };
    return [value, change];
}
