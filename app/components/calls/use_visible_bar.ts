import {useEffect} from 'react';
import {AppEventEmitter} from '@/model/events';

/** Emits the event with `isVisible` when a call bar is shown or hidden, and with false on unmount. */
export function useVisibleBar(event: 'JOIN_CALL_BAR_VISIBLE' | 'CURRENT_CALL_BAR_VISIBLE', isVisible: boolean): void {
    useEffect(() => {
        AppEventEmitter.emit(event, isVisible);
        return () => AppEventEmitter.emit(event, false);
    }, [event, isVisible]);
}
