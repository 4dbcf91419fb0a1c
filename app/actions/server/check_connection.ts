import type {Thunk} from '@/store/store';
import {getPing} from './ping';

const TIMEOUT_MS = 3000;

/** Whether the server answers a ping in time. */
export const checkConnection =
    (): Thunk<Promise<boolean>> =>
    async (dispatch, _getState, {client}) => {
        if (!client.getBaseRoute().startsWith('http')) {
            return false;
        }
        const timeout = new Promise<undefined>(resolve => setTimeout(resolve, TIMEOUT_MS));
        const result = await Promise.race([dispatch(getPing()), timeout]);
        return result?.data !== undefined;
    };
