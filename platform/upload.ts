export interface Upload {
    headers: Headers;
    body: Blob;
    signal: AbortSignal;
    /** The time in milliseconds without any progress, after which the upload fails. */
    timeoutMs: number;
    /** Called with the sent part of the body, from 0 to 1. */
    onProgress: (share: number) => void;
}

let running = 0;

export const isUploading = (): boolean => running > 0;

/**
 * Uploads a large body with XMLHttpRequest, because `fetch` reports no progress. Throws if the connection breaks or
 * stalls, but not if the server answers with an error.
 */
export function upload(
    url: string,
    {headers, body, signal, timeoutMs, onProgress}: Upload,
): Promise<{status: number; text: string}> {
    return new Promise((resolve, reject) => {
        signal.throwIfAborted();
        const request = new XMLHttpRequest();
        let timer: ReturnType<typeof setTimeout>;
        const restartTimer = () => {
            clearTimeout(timer);
            timer = setTimeout(() => request.abort(), timeoutMs);
        };
        const stop = () => request.abort();
        request.open('POST', url);
        request.withCredentials = true;
        headers.forEach((value, name) => {
            // Browsers don't allow scripts to set it.
            if (name !== 'user-agent') {
                request.setRequestHeader(name, value);
            }
        });
        request.upload.onprogress = ({loaded, total}) => {
            restartTimer();
            onProgress(loaded / total);
        };
        request.onload = () => resolve({status: request.status, text: request.responseText});
        request.onerror = () => reject(new TypeError('The upload broke off.'));
        // Chromium sends this event instead, if it has found out by itself that the connection is dead.
        request.ontimeout = request.onerror;
        request.onabort = () => reject(signal.reason ?? new DOMException('Nothing moves.', 'TimeoutError'));
        request.onloadend = () => {
            running -= 1;
            clearTimeout(timer);
            signal.removeEventListener('abort', stop);
        };
        signal.addEventListener('abort', stop);
        restartTimer();
        running += 1;
        request.send(body);
    });
}
