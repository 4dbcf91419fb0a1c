import {createContext, useContext, useState} from 'react';

/** The values of `useScreenState`. Each screen provides its own map. */
export const ScreenStates = createContext<Map<string, unknown>>(new Map());

/**
 * Like `useState`, but keeps the value while the component is removed, such as a row of a long list that is out of view.
 * The key must be unique on the screen.
 */
export function useScreenState<T>(key: string, initial: T): [T, (value: T) => void] {
    const states = useContext(ScreenStates);
    const [value, setValue] = useState(() => (states.has(key) ? (states.get(key) as T) : initial));
    const change = (next: T) => {
        states.set(key, next);
        setValue(next);
    };
    return [value, change];
}
