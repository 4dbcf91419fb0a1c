/**
 * Runs only the last call of a burst, `waitMs` after it. With `immediate`, runs only the first call, at once.
 * `afterCall` runs after each run.
 */
export function debounce<A extends unknown[]>(
    fn: (...args: A) => unknown,
    waitMs: number,
    immediate = false,
    afterCall?: () => void,
): (...args: A) => void {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const run = (args: A) => {
        fn(...args);
        afterCall?.();
    };
    return (...args) => {
        const isFirst = immediate && timer === undefined;
        clearTimeout(timer);
        timer = setTimeout(() => {
            timer = undefined;
            if (!immediate) {
                run(args);
            }
        }, waitMs);
        if (isFirst) {
            run(args);
        }
    };
}
