import {useCallback} from 'react';
import {useUnmountSignal} from './use_unmount_signal';

/** Returns a function that tells whether the component is still mounted. Call it after an asynchronous request. */
export function useIsMounted(): () => boolean {
    const signal = useUnmountSignal();
    return useCallback(() => !signal.aborted, [signal]);
}
