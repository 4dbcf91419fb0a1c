/** A page that went to the background in the meantime draws no frame. */
const LONGEST_WAIT = 100;

/** Waits until the frame that is being made has gone out: what follows can't hold it up. Returns the way to call it off. */
export function afterFrame(run: () => void): () => void {
    let timer = setTimeout(run, LONGEST_WAIT);
    const frame = requestAnimationFrame(() => {
        clearTimeout(timer);
        timer = setTimeout(run);
    });
    return () => {
        cancelAnimationFrame(frame);
        clearTimeout(timer);
    };
}

/** Lets what the user waits to see go first. Where nothing is seen, nothing waits. */
export const untilFrameIsOut = async (): Promise<void> => {
    if (globalThis.document?.visibilityState === 'visible') {
        await new Promise<void>(afterFrame);
    }
};
