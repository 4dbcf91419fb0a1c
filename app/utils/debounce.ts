/**
 * Merges a burst of calls into one: the last, `waitMs` after it, or with `immediate` the first, at once.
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
        const first = immediate && timer === undefined;
        clearTimeout(timer);
        timer = setTimeout(() => {
            timer = undefined;
            if (!immediate) {
                run(args);
            }
        }, waitMs);
        if (first) {
            run(args);
        }
    };
}
