/**
 * Creates a player for the voices of a call. Call `start` once, and then `play` for each voice. The screen stays on
 * until `stop`, because some phones suspend a page when the screen turns off.
 */
export function createCallAudio() {
    const players = new Map<MediaStream, HTMLAudioElement>();
    let isOn = false;
    let lock: WakeLockSentinel | undefined;

    const keepAwake = async () => {
        if (isOn && document.visibilityState === 'visible') {
            lock = await navigator.wakeLock?.request('screen').catch(() => undefined);
        }
        if (!isOn) {
            lock?.release();
        }
    };
    /** Also called on each tap, since some browsers refuse to play audio before one. */
    const playAll = () => {
        for (const player of players.values()) {
            player.play().catch(() => undefined);
        }
    };
    return {
        start() {
            isOn = true;
            keepAwake();
            // The browser releases the lock whenever the page is hidden.
            document.addEventListener('visibilitychange', keepAwake);
            document.addEventListener('click', playAll);
        },
        play(stream: MediaStream) {
            const player = new Audio();
            player.srcObject = stream;
            players.set(stream, player);
            playAll();
        },
        stop() {
            isOn = false;
            lock?.release();
            document.removeEventListener('visibilitychange', keepAwake);
            document.removeEventListener('click', playAll);
            for (const player of players.values()) {
                player.srcObject = null;
            }
            players.clear();
        },
    };
}
