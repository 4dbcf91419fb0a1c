/** Tries once, and again straight after each failure as often as allowed. Fails as the last try did. */
export async function retry<T>(attempt: () => Promise<T>, retries = 3): Promise<T> {
    for (let left = retries; ; left--) {
        try {
            return await attempt();
        } catch (error) {
            if (left <= 0) {
                throw error;
            }
        }
    }
}
