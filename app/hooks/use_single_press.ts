import {useState} from 'react';
import {preventDoubleTap} from '@/utils/prevent_double_tap';

/** Runs what a press does, unless another press ran just before. */
export function useSinglePress(guard?: number): (press: () => void) => void {
    const [once] = useState(() => preventDoubleTap((press: () => void) => press(), guard));
    return once;
}
