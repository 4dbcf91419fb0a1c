import {isOnline, onNetworkChange} from '@platform/network';
import type {RetryPolicy} from '@/utils/retry';

const FIRST_DELAY_MS = 1000;
const MAX_DELAY_MS = 30_000;
/** The delay between checks while the user waits on the server selection screen. */
export const SHORT_DELAY_MS = 2000;

/** Returns the delay before the next retry, which doubles with each failure, up to 30 seconds. */
export const getRetryDelay = (firstDelayMs: number, failures: number): number =>
    Math.min(firstDelayMs * 2 ** (failures - 1), MAX_DELAY_MS);

/** Waits for the given time, or until the device is online again. */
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
 * The policy for `withRetry` that retries until the server accepts or refuses the request, or until the result is no
 * longer needed. The first retry follows at once, the others after growing delays.
 */
export const untilAnswered = (isNeeded: () => boolean = () => true): RetryPolicy => ({
    retries: Number.POSITIVE_INFINITY,
    async pause(failures, error) {
        if (failures > 1) {
            await wait(getRetryDelay(FIRST_DELAY_MS, failures - 1));
        }
        if (!isNeeded()) {
            throw error;
        }
    },
});
