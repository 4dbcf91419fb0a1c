import {untilAnswered} from '@/actions/until_answered';
import {perServices} from '@/services';
import type {Thunk} from '@/store/store';
import type {RetryPolicy} from '@/utils/retry';

/*
 * A resync loads everything that may have changed while the app received no events. This file keeps track of the resyncs:
 * whether one is needed, and which one is the latest.
 */

export const resyncStateOf = perServices(() => ({
    /** Whether the next connection has to start a resync. */
    isDue: false,
    /** The number of resyncs that were started. */
    started: 0,
    /** The number of the latest resync that has finished. */
    finished: 0,
}));

/** Starts a resync. The returned function ends it, and tells whether its result is still the latest one. */
export const beginResync = (): Thunk<() => boolean> => (_dispatch, _getState, services) => {
    const state = resyncStateOf(services);
    state.started += 1;
    const number = state.started;
    return () => {
        const isLatest = number > state.finished;
        state.finished = Math.max(number, state.finished);
        return isLatest;
    };
};

/** Retries until the server has answered, or until another resync starts, which loads the same things again. */
export const untilNextResync = (): Thunk<RetryPolicy> => (_dispatch, _getState, services) => {
    const state = resyncStateOf(services);
    const {started} = state;
    return untilAnswered(() => state.started === started);
};
