import {useEffect, useState} from 'react';
import {useStore} from '@/store/react';

/** The address of a picture that can't be loaded. The next connection to the server gives it another chance. */
export function useBroken(): [broken: string | undefined, setBroken: (address: string) => void] {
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
