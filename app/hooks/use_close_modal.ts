import {useCallback} from 'react';
import {dismissModal} from '@/navigation/helpers';
import {useComponentId} from '@/navigation/screen_context';
import {useIsOpen} from './use_is_open';

/** Closes the modal that a component stands in, and none that was opened in its place when the call comes late. */
export function useCloseModal(): () => Promise<void> {
    const componentId = useComponentId();
    const isOpen = useIsOpen();
    return useCallback(async () => {
        if (isOpen()) {
            await dismissModal({componentId});
        }
    }, [componentId, isOpen]);
}
