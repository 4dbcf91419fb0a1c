import {useCallback} from 'react';
import {dismissModal} from '@/navigation/helpers';
import {useComponentId} from '@/navigation/screen_context';
import {useIsMounted} from './use_is_mounted';

/**
 * Returns a function that closes the modal of the component. It does nothing after the component was unmounted, so that
 * it can't close another modal.
 */
export function useCloseModal(): () => Promise<void> {
    const componentId = useComponentId();
    const isMounted = useIsMounted();
    return useCallback(async () => {
        if (isMounted()) {
            await dismissModal({componentId});
        }
    }, [componentId, isMounted]);
}
