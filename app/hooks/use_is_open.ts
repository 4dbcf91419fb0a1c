import {useCallback, useEffect, useRef} from 'react';

/** Tells whether a component is still there, for answers that come late. */
export function useIsOpen(): () => boolean {
    const isOpen = useRef(false);
    useEffect(() => {
        isOpen.current = true;
        return () => {
            isOpen.current = false;
        };
    }, []);
    return useCallback(() => isOpen.current, []);
}
