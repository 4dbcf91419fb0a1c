import {perServices} from '@/services';
import type {AsyncAction} from './server_call';

const queuesOf = perServices(() => new Map<string, Promise<unknown>>());

/** Lets requests that build on one another go one at a time. */
export const inTurn =
    <T>(queue: string, call: AsyncAction<T>): AsyncAction<T> =>
    (dispatch, _getState, services) => {
        const queues = queuesOf(services);
        const take = () => dispatch(call);
        // What went wrong before concerns whoever asked for it.
        const turn = Promise.resolve(queues.get(queue)).then(take, take);
        queues.set(queue, turn);
        return turn;
    };
