import {useEffect} from 'react';
import {AppEventEmitter} from '@/events';
import {useDidUpdate} from './use_did_update';

/** Tells of a scroll view that appeared, or got its first rows. */
export function useResetNativeScrollView(nativeID: string | undefined, data: readonly unknown[]): void {
    const isFilled = data.length > 0;
    useEffect(() => {
        if (nativeID) {
            AppEventEmitter.emit('onUpdateNativeScrollView', nativeID);
        }
    }, [nativeID]);
    useDidUpdate(() => {
        if (nativeID && isFilled) {
            AppEventEmitter.emit('onUpdateNativeScrollView', nativeID);
        }
    }, [isFilled]);
}
