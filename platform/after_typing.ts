/** Longer than most users stop between two words. */
const PAUSE_MS = 2000;

let lastInputAt = Number.NEGATIVE_INFINITY;

/** Notices when the user types, for `afterTyping`. Enter and clicks end the text, because they can send it. */
export function watchInput(): void {
    const endText = () => {
        lastInputAt = Number.NEGATIVE_INFINITY;
    };
    document.addEventListener('click', endText, true);
    document.addEventListener('keydown', ({key}) => key === 'Enter' && endText(), true);
    document.addEventListener(
        'input',
        () => {
            lastInputAt = performance.now();
        },
        true,
    );
}

/**
 * Opens a screen that the user has asked for some time ago: at once or, if the user is typing by now, after a pause. The
 * rest of the text would be lost. Returns a function that cancels this.
 */
export function afterTyping(open: () => void): () => void {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const openOrWait = () => {
        const delay = lastInputAt + PAUSE_MS - performance.now();
        if (delay > 0) {
            timer = setTimeout(openOrWait, delay);
        } else {
            open();
        }
    };
    openOrWait();
    return () => clearTimeout(timer);
}
