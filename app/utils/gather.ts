/** Whoever calls after as many milliseconds is alone. What one call leads to may take nearly as long on a slow phone. */
const REST = 300;
/** Milliseconds without a further call, about as long as the screen takes for one picture. */
const PAUSE = 16;
/** The longest that a call can wait while others follow. A flood of them is over by then, and each picture delays it. */
const PATIENCE = 1000;

/** Works at once for a call that comes alone, and once for all those that come one upon another, with what the last one gave. */
export function gather<Given extends unknown[] = []>(work: (...given: Given) => void): (...given: Given) => void {
    let timer: ReturnType<typeof setTimeout> | undefined;
    let last: Given;
    let firstCall = 0;
    let lastCall = Number.NEGATIVE_INFINITY;

    function look() {
        const now = performance.now();
        if (now - lastCall < PAUSE && now - firstCall < PATIENCE) {
            timer = setTimeout(look, PAUSE);
        } else {
            timer = undefined;
            work(...last);
        }
    }

    return (...given) => {
        last = given;
        const now = performance.now();
        const isAlone = now - lastCall >= REST;
        lastCall = now;
        if (timer !== undefined) {
            return;
        }
        if (isAlone) {
            work(...given);
        } else {
            firstCall = now;
            timer = setTimeout(look, PAUSE);
        }
    };
}
