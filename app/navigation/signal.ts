/** Something that others can listen to. */
export function signal<T = void>() {
    const listeners = new Set<(event: T) => void>();
    return {
        /** Returns the way to stop listening. */
        listen(listener: (event: T) => void): () => void {
            listeners.add(listener);
            return () => {
                listeners.delete(listener);
            };
        },
        tell(event: T) {
            for (const listener of [...listeners]) {
                listener(event);
            }
        },
    };
}
