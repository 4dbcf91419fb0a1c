/** A page that is hidden in the meantime draws no frame. */
const MAX_WAIT_MS = 100;

/**
 * Calls back after the next frame was drawn, so that the work doesn't delay it, but after 100 ms at the latest: hidden
 * pages draw no frames. Returns a function that cancels the call.
 */
export function afterFrame(run: () => void): () => void {
    let timer = setTimeout(run, MAX_WAIT_MS);
    const frame = requestAnimationFrame(() => {
        clearTimeout(timer);
        timer = setTimeout(run);
    });
    return () => {
        cancelAnimationFrame(frame);
        clearTimeout(timer);
    };
}

/** Waits until the next frame was drawn. Does not wait on a hidden page, which draws no frames. */
export const waitForFrame = async (): Promise<void> => {
    if (globalThis.document?.visibilityState === 'visible') {
        await new Promise<void>(afterFrame);
    }
};

/**
 * Waits until the browser begins the next frame, so that changes of the page are laid out together with it. Does not wait
 * on a hidden page, which draws no frames.
 */
export const waitForFrameStart = async (): Promise<void> => {
    if (globalThis.document?.visibilityState === 'visible') {
        await new Promise(requestAnimationFrame);
    }
};

/** Waits until the browser has nothing else to do. Safari can't tell when that is, so it waits for a moment instead. */
export const waitUntilIdle = (): Promise<unknown> =>
    new Promise(resolve => {
        if ('requestIdleCallback' in globalThis) {
            requestIdleCallback(resolve);
        } else {
            setTimeout(resolve, MAX_WAIT_MS);
        }
    });
