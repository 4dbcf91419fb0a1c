import {useState} from 'react';
import {preventDoubleTap} from '@/utils/prevent_double_tap';

/** Returns a function that runs a press handler, but ignores presses within `minIntervalMs` (300) of the last one. */
export function useSinglePress(minIntervalMs?: number): (press: () => void) => void {
    const [once] = useState(() => preventDoubleTap((press: () => void) => press(), minIntervalMs));
    return once;
}
