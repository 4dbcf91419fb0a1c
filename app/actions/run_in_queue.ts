import {perServices, type Services} from '@/services';
import type {Thunk} from '@/store/store';

const queuesOf = perServices('queues', () => new Map<string, Promise<unknown>>());

/**
 * Runs a call after all earlier ones with the same `queue` name have ended. Use it for requests that depend on the
 * result of the previous one.
 */
export const runInQueue =
    <T>(queue: string, call: Thunk<Promise<T>>): Thunk<Promise<T>> =>
    (dispatch, _getState, services) => {
        const queues = queuesOf(services);
        const run = () => dispatch(call);
        // A failed request doesn't stop the queue. Its own caller handles the error.
        const result = Promise.resolve(queues.get(queue)).then(run, run);
        queues.set(queue, result);
        const end = () => queues.get(queue) === result && queues.delete(queue);
        result.then(end, end);
        return result;
    };

export const isQueueRunning = (services: Services, queue: string): boolean => queuesOf(services).has(queue);

export const getRunningQueues = (services: Services): Set<string> => new Set(queuesOf(services).keys());
