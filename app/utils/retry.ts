export interface RetryPolicy {
    /** The number of times that a failed attempt is repeated, by default 3. */
    retries?: number;
    /** Runs before each retry. By throwing, it ends the retries. */
    pause?: (failures: number, error: unknown) => unknown;
}

/** Runs the attempt, and repeats it after a failure. Throws the last error. */
export async function retry<T>(attempt: () => Promise<T>, {retries = 3, pause}: RetryPolicy = {}): Promise<T> {
    for (let failures = 1; ; failures++) {
        try {
            return await attempt();
        } catch (error) {
            if (failures > retries) {
                throw error;
            }
            await pause?.(failures, error);
        }
    }
}
