/**
 * Why there is no microphone:
 * - `insecure`: the page was opened without https.
 * - `refused`: the user or a policy forbids its use.
 * - `missing`: the device has none, or can't open it.
 */
export type MicrophoneFault = 'insecure' | 'refused' | 'missing';

export class MicrophoneError extends Error {
    constructor(readonly fault: MicrophoneFault) {
        super(`The microphone is ${fault}.`);
    }
}

async function requestMicrophone(): Promise<MediaStream> {
    if (!navigator.mediaDevices) {
        throw new MicrophoneError('insecure');
    }
    try {
        return await navigator.mediaDevices.getUserMedia({audio: true});
    } catch (error) {
        const isRefused = error instanceof DOMException && error.name === 'NotAllowedError';
        throw new MicrophoneError(isRefused ? 'refused' : 'missing');
    }
}

function stop(stream: MediaStream): void {
    for (const track of stream.getTracks()) {
        track.stop();
    }
}

/**
 * The microphone for one call. It stays closed until `open` is called, which returns its stream with the track
 * disabled. `onLost` is called if it is unplugged, or the user withdraws the permission.
 */
export function createMicrophone(onLost: () => void) {
    let isClosed = false;
    let stream: Promise<MediaStream> | undefined;

    const open = async () => {
        try {
            const opened = await requestMicrophone();
            for (const track of opened.getTracks()) {
                track.enabled = false;
                track.onended = () => {
                    stream = undefined;
                    onLost();
                };
            }
            if (isClosed) {
                stop(opened);
            }
            return opened;
        } catch (error) {
            stream = undefined;
            throw error;
        }
    };
    return {
        /**
         * Opens the microphone, and returns the same stream from then on. Throws a `MicrophoneError` if that fails, and
         * the next call tries again.
         */
        open() {
            stream ??= open();
            return stream;
        },
        /** Closes the microphone for good. */
        close() {
            isClosed = true;
            stream?.then(stop, () => undefined);
        },
    };
}
