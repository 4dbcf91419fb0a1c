import {isOnline, onNetworkChange} from '@platform/network';
import {isAnswered} from '@/model/server_error';
import {perServices} from '@/services';
import type {Thunk} from '@/store/store';
import type {RetryPolicy} from '@/utils/retry';

const FIRST_PAUSE = 1000;
const LONGEST_PAUSE = 30_000;
/** Where the user can do nothing but wait for the server. */
export const BRIEF_PAUSE = 2000;

/** Waits for some time, or until the network is back. */
export const wait = (milliseconds: number) =>
    new Promise<void>(resolve => {
        const end = () => {
            clearTimeout(timer);
            stop();
            resolve();
        };
        const timer = setTimeout(end, milliseconds);
        const stop = onNetworkChange(() => isOnline() && end());
    });

/**
 * For requests that are tried until the server has answered, be it with a refusal, or nobody wants to know any more. The
 * second try follows straight away, the others after longer and longer pauses.
 */
export const untilAnswered = (isWanted: () => boolean = () => true, longestPause = LONGEST_PAUSE): RetryPolicy => ({
    retries: Number.POSITIVE_INFINITY,
    async pause(failures, error) {
        if (!isAnswered(error) && failures > 1) {
            await wait(Math.min(FIRST_PAUSE * 2 ** (failures - 2), longestPause));
        }
        if (isAnswered(error) || !isWanted()) {
            throw error;
        }
    },
});

const resyncCountsOf = perServices(() => ({begun: 0, done: 0}));

/** Gives the way to end the resync. It tells whether its answers are news: a later one may have come to its end first. */
export const beginResync = (): Thunk<() => boolean> => (_dispatch, _getState, services) => {
    const resyncs = resyncCountsOf(services);
    resyncs.begun += 1;
    const own = resyncs.begun;
    return () => {
        const isNews = own > resyncs.done;
        resyncs.done = Math.max(own, resyncs.done);
        return isNews;
    };
};

/**
 * The same for what brings the app up to date, until the next resync asks for all of it anew. A line that breaks and is
 * taken up again begins none.
 */
export const untilNextResync = (): Thunk<RetryPolicy> => (_dispatch, _getState, services) => {
    const resyncs = resyncCountsOf(services);
    const {begun} = resyncs;
    return untilAnswered(() => resyncs.begun === begun);
};
