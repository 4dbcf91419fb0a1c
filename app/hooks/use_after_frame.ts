import {afterFrame} from '@platform/frames';
import {useEffect, useState} from 'react';

/** The value, once the screen has shown what else changed with it: what follows from it may take longer than a frame. */
export function useAfterFrame<T>(value: T, first = value): T {
    const [shown, setShown] = useState(first);
    useEffect(() => (shown === value ? undefined : afterFrame(() => setShown(() => value))), [shown, value]);
    return shown;
}
