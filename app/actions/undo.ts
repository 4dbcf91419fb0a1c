import {isMissing, isNetworkFailure} from '@/model/server_error';
import type {Action, BatchedAction} from '@/store/actions';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import type {RetryPolicy} from '@/utils/retry';
import {type AsyncAction, withRetry} from './server_call';

/**
 * Takes a refused change back. It is told the state before the change and the one right after it: what has changed anew
 * since then is to stay.
 */
export type Undo = (before: GlobalState, changed: GlobalState) => Thunk<unknown>;

/**
 * A request that got no answer may have done its work all the same, and undoing the change would be wrong. It is sent
 * again, which must do no harm.
 */
export const UNTIL_HEARD: RetryPolicy = {
    pause(_failures, error) {
        if (!isNetworkFailure(error)) {
            throw error;
        }
    },
};

/** For a request that removes something: an earlier one may have seen to it. */
export async function toBeGone(request: Promise<unknown>): Promise<true> {
    try {
        await request;
    } catch (error) {
        if (!isMissing(error)) {
            throw error;
        }
    }
    return true;
}

/** Changes the store at once, as if the server had agreed already. */
export const applyAndUndo =
    <T>(change: Action | BatchedAction, call: AsyncAction<T>, undo: Undo): AsyncAction<T> =>
    async (dispatch, getState) => {
        const before = getState();
        dispatch(change);
        const changed = getState();
        const result = await dispatch(withRetry(call, UNTIL_HEARD));
        if (result.error) {
            dispatch(undo(before, changed));
        }
        return result;
    };
