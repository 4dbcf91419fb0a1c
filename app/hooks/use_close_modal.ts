import {useCallback, useEffect, useRef} from 'react';
import {dismissModal} from '@/navigation/helpers';
import {useComponentId} from '@/navigation/screen_context';

/** Closes the modal that a component stands in, and none that was opened in its place when the call comes late. */
export function useCloseModal(): () => Promise<void> {
    const componentId = useComponentId();
    const isOpen = useRef(false);
    useEffect(() => {
        isOpen.current = true;
        return () => {
            isOpen.current = false;
        };
    }, []);
    return useCallback(async () => {
        if (isOpen.current) {
            await dismissModal({componentId});
        }
    }, [componentId]);
}
