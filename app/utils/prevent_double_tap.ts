/** Wraps a handler. Calls within `minIntervalMs` after the last accepted one are ignored. */
export function preventDoubleTap<A extends unknown[]>(
    handler: (...args: A) => void,
    minIntervalMs = 300,
): (...args: A) => void {
    let last = Number.NEGATIVE_INFINITY;
    return (...args) => {
        const now = performance.now();
        if (now - last >= minIntervalMs) {
            last = now;
            handler(...args);
        }
    };
}
