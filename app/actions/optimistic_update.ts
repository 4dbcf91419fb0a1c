import {isNotFound} from '@/model/server_error';
import type {Action, BatchedAction} from '@/store/actions';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import {runInQueue} from './run_in_queue';
import {type AsyncAction, IF_LOST, withRetry} from './server_call';

/**
 * Rolls back a change whose request has failed. Gets the state before the change and the one right after it, so that it
 * can keep values that have changed again since.
 */
export type Rollback = (before: GlobalState, changed: GlobalState) => Thunk<unknown>;

/**
 * Treats "not found" as success for a request that deletes something, because an earlier attempt may have succeeded.
 */
export async function ignoreNotFound(request: Promise<unknown>): Promise<true> {
    try {
        await request;
    } catch (error) {
        if (!isNotFound(error)) {
            throw error;
        }
    }
    return true;
}

/**
 * Optimistic update: changes the store at once, sends the request, and rolls back if the server rejects it or can't be
 * reached. With a `queue`, the request waits for earlier ones and their retries, which would otherwise undo it.
 */
export const updateOptimistically =
    <T>(change: Action | BatchedAction, call: AsyncAction<T>, rollBack: Rollback, queue?: string): AsyncAction<T> =>
    async (dispatch, getState) => {
        const before = getState();
        dispatch(change);
        const changed = getState();
        const request = withRetry(call, IF_LOST);
        const result = await dispatch(queue ? runInQueue(queue, request) : request);
        if (result.error) {
            dispatch(rollBack(before, changed));
        }
        return result;
    };
