import {type AsyncAction, withRetry} from '@/actions/server_call';
import {untilAnswered} from '@/actions/until_answered';
import {perServices} from '@/services';
import type {Thunk} from '@/store/store';
import type {RetryPolicy} from '@/utils/retry';

/*
 * A resync loads everything that may have changed while the app received no events. This file stores whether one is
 * needed, and which one is the latest.
 */

export const getResyncState = perServices('resync', () => ({
    /** Whether the next connection has to start a resync. */
    isDue: false,
    /** The number of resyncs that were started. */
    started: 0,
    /** The number of the latest resync that has finished. */
    finished: 0,
    /** When the connection was lost, until the users who have changed since are loaded. Otherwise 0. */
    usersMissedSince: 0,
}));

/**
 * Registers the start of a resync. The returned function registers its end, and returns whether no later one has ended.
 */
export const startResync = (): Thunk<() => boolean> => (_dispatch, _getState, services) => {
    const state = getResyncState(services);
    state.started += 1;
    const number = state.started;
    return () => {
        const isLatest = number > state.finished;
        state.finished = Math.max(number, state.finished);
        return isLatest;
    };
};

/**
 * Returns a policy that retries until the server accepts or refuses the request, or until another resync starts, which
 * loads the same data.
 */
export const retryUntilNextResync = (): Thunk<RetryPolicy> => (_dispatch, _getState, services) => {
    const state = getResyncState(services);
    const {started} = state;
    return untilAnswered(() => state.started === started);
};

/** Loads what an event refers to. Retries until the server responds, or until a resync starts and loads the same data. */
export const loadForEvent =
    <T>(load: AsyncAction<T>): AsyncAction<T> =>
    dispatch =>
        dispatch(withRetry(load, dispatch(retryUntilNextResync())));
