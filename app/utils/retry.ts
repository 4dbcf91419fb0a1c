export interface Patience {
    /** How often to try again. */
    retries?: number;
    /** What to wait for before another try. It gives up by failing itself. */
    pause?: (failures: number, error: unknown) => unknown;
}

/** Tries once, and again after each failure as often as allowed. Fails as the last try did. */
export async function retry<T>(attempt: () => Promise<T>, {retries = 3, pause}: Patience = {}): Promise<T> {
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
