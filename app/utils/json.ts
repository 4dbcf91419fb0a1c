/** What a stored text holds; null when it is no JSON. */
export function parseJson<T>(text: string): T | null {
    try {
        return JSON.parse(text) as T;
    } catch {
        return null;
    }
}
