export interface RetryPolicy {
    /** The number of times that a failed attempt is repeated, by default 3. */
    retries?: number;
    /** Runs before each retry, which waits for its promise. If it throws, `retry` stops and throws that error. */
    pause?: (failures: number, error: unknown) => unknown;
}

/** Runs the attempt, and repeats it after each failure. Throws the last error when no retries are left. */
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
