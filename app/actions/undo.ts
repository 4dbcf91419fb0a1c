import type {Action, BatchedAction} from '@/store/actions';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import type {AsyncAction} from './frame';

/**
 * Takes a refused change back. It is told the state before the change and the one right after it: what has changed anew
 * since then is to stay.
 */
export type Undo = (before: GlobalState, changed: GlobalState) => Thunk<unknown>;

/** Changes the store at once, as if the server had agreed already. */
export const applyAndUndo =
    <T>(change: Action | BatchedAction, call: AsyncAction<T>, undo: Undo): AsyncAction<T> =>
    async (dispatch, getState) => {
        const before = getState();
        dispatch(change);
        const changed = getState();
        const result = await dispatch(call);
        if (result.error) {
            dispatch(undo(before, changed));
        }
        return result;
    };
