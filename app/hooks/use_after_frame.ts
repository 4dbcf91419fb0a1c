import {afterFrame} from '@platform/frames';
import {useEffect, useState} from 'react';

/**
 * Returns a value one frame after it has changed. The screen first draws the cheap changes, and then what depends on
 * this value and takes longer. `first` is the value for the first frame.
 */
export function useAfterFrame<T>(value: T, first = value): T {
    const [shown, setShown] = useState(first);
    useEffect(() => (shown === value ? undefined : afterFrame(() => setShown(() => value))), [shown, value]);
    return shown;
}
