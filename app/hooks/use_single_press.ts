import {useState} from 'react';
import {preventDoubleTap} from '@/utils/prevent_double_tap';

/** Returns a function that runs a press handler, unless another press came just before. */
export function useSinglePress(guard?: number): (press: () => void) => void {
    const [once] = useState(() => preventDoubleTap((press: () => void) => press(), guard));
    return once;
}
