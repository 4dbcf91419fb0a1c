import type {Thunk} from '@/store/store';
import {getPing} from './ping';

const PATIENCE = 3000;

/** Whether the server answers, and soon. */
export const checkConnection =
    (): Thunk<Promise<boolean>> =>
    async (dispatch, _getState, {client}) => {
        if (!client.getBaseRoute().startsWith('http')) {
            return false;
        }
        const silence = new Promise<undefined>(resolve => setTimeout(resolve, PATIENCE));
        const answer = await Promise.race([dispatch(getPing()), silence]);
        return answer?.data !== undefined;
    };
