import {useState} from 'react';
import {preventDoubleTap} from '@/utils/prevent_double_tap';

/** Returns a function that runs a press handler, unless another press came less than `minIntervalMs` before. */
export function useSinglePress(minIntervalMs?: number): (press: () => void) => void {
    const [once] = useState(() => preventDoubleTap((press: () => void) => press(), minIntervalMs));
    return once;
}
