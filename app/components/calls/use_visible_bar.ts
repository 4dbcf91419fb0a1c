import {useEffect} from 'react';
import {AppEventEmitter} from '@/model/events';

/** Emits an event whenever a call bar is shown or hidden. */
export function useVisibleBar(event: 'JOIN_CALL_BAR_VISIBLE' | 'CURRENT_CALL_BAR_VISIBLE', isVisible: boolean): void {
    useEffect(() => {
        AppEventEmitter.emit(event, isVisible);
        return () => AppEventEmitter.emit(event, false);
    }, [event, isVisible]);
}
