import {afterFrame} from '@platform/frames';
import {useLayoutEffect, useState} from 'react';

/**
 * Returns a value one frame after it has changed. The screen first draws the cheap changes, and then what depends on
 * this value and takes longer. `first` is the value for the first frame.
 */
export function useAfterFrame<T>(value: T, first = value): T {
    const [shown, setShown] = useState(first);
    // `useEffect` runs only after the frame, and would wait for a second one.
    useLayoutEffect(() => (shown === value ? undefined : afterFrame(() => setShown(() => value))), [shown, value]);
    return shown;
}
