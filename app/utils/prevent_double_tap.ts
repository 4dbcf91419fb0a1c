/** Ignores calls that come too soon after one that was let through. */
export function preventDoubleTap<A extends unknown[]>(
    handler: (...args: A) => void,
    guard = 300,
): (...args: A) => void {
    let last = Number.NEGATIVE_INFINITY;
    return (...args) => {
        const now = performance.now();
        if (now - last >= guard) {
            last = now;
            handler(...args);
        }
    };
}
