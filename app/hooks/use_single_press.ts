import {useState} from 'react';
import {preventDoubleTap} from '@/utils/prevent_double_tap';

/** Returns a function that runs a press handler, unless it ran one less than `minIntervalMs` before, by default 300. */
export function useSinglePress(minIntervalMs?: number): (press: () => void) => void {
    const [once] = useState(() => preventDoubleTap((press: () => void) => press(), minIntervalMs));
    return once;
}
