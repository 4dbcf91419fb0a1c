import {isOnline, onNetworkChange} from '@platform/network';
import {isAnswered} from '@/model/server_error';
import type {RetryPolicy} from '@/utils/retry';

const FIRST_DELAY_MS = 1000;
const MAX_DELAY_MS = 30_000;
/** For screens on which the user can only wait for the server. */
export const SHORT_DELAY_MS = 2000;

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
 * Retries until the server has answered, even with an error, or the result is no longer wanted. The first retry follows at
 * once, the others after growing delays.
 */
export const untilAnswered = (isWanted: () => boolean = () => true): RetryPolicy => ({
    retries: Number.POSITIVE_INFINITY,
    async pause(failures, error) {
        if (!isAnswered(error) && failures > 1) {
            await wait(Math.min(FIRST_DELAY_MS * 2 ** (failures - 2), MAX_DELAY_MS));
        }
        if (isAnswered(error) || !isWanted()) {
            throw error;
        }
    },
});
