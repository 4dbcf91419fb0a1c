/** Parses a text as JSON. Returns null if it is invalid. */
export function parseJson<T>(text: string): T | null {
    try {
        return JSON.parse(text) as T;
    } catch {
        return null;
    }
}
