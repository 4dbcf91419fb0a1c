/** The streams by their "URL", a key that the store can hold. Browsers no longer make real URLs for streams. */
const streams = new Map<string, MediaStream>();

/** Registers a media stream for `findStream`. Returns its key, which the store can hold. */
export function createStreamURL(stream: MediaStream): string {
    streams.set(stream.id, stream);
    return stream.id;
}

export const findStream = (url: string): MediaStream | undefined => streams.get(url);

export const revokeStreamURL = (url: string): boolean => streams.delete(url);
