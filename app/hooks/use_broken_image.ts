import {useEffect, useState} from 'react';
import {useStore} from '@/store/react';

/**
 * Remembers the URL of an image that failed to load, which the caller passes to `setBroken`. It is forgotten when the
 * app reconnects, so that the image is loaded again.
 */
export function useBrokenImage(): [broken: string | undefined, setBroken: (address: string) => void] {
    const store = useStore();
    const [broken, setBroken] = useState<string>();
    useEffect(() => {
        const getConnection = () => store.getState().websocket.lastConnectAt;
        const failed = getConnection();
        return broken === undefined
            ? undefined
            : store.subscribe(() => getConnection() !== failed && setBroken(undefined));
    }, [store, broken]);
    return [broken, setBroken];
}
