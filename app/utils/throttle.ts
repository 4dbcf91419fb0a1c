/**
 * Returns a function that runs `fn` at the first call. Later calls start a timer, so that `fn` runs at most once in
 * each interval, and always after the last call. The arguments are given here, not with each call.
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
