/**
 * Runs a function at once, and in a burst of calls again only at the end of the interval. What the function gets is
 * fixed beforehand.
 */
export function throttle<A extends unknown[]>(fn: (...args: A) => unknown, intervalMs: number, ...args: A): () => void {
    let timer: ReturnType<typeof setTimeout> | undefined;
    let lastRun: number | undefined;
    const run = () => {
        lastRun = performance.now();
        fn(...args);
    };
    return () => {
        if (lastRun === undefined) {
            run();
            return;
        }
        clearTimeout(timer);
        timer = setTimeout(run, lastRun + intervalMs - performance.now());
    };
}
