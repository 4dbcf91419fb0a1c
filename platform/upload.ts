export interface Upload {
    headers: Headers;
    body: Blob;
    signal: AbortSignal;
    /** Milliseconds that nothing may move. */
    silence: number;
    /** Told how much has gone, from 0 to 1. */
    onProgress: (share: number) => void;
}

/** Sends a large body, which `fetch` says nothing of while it goes. Fails when the way breaks off or nothing moves. */
export function upload(url: string, {headers, body, signal, silence, onProgress}: Upload) {
    return new Promise<{status: number; text: string}>((resolve, reject) => {
        const request = new XMLHttpRequest();
        let timer: ReturnType<typeof setTimeout>;
        const heard = () => {
            clearTimeout(timer);
            timer = setTimeout(() => request.abort(), silence);
        };
        const stop = () => request.abort();
        request.open('POST', url);
        request.withCredentials = true;
        headers.forEach((value, name) => {
            // That one is the browser's own.
            if (name !== 'user-agent') {
                request.setRequestHeader(name, value);
            }
        });
        request.upload.onprogress = ({loaded, total}) => {
            heard();
            onProgress(loaded / total);
        };
        request.onload = () => resolve({status: request.status, text: request.responseText});
        request.onerror = () => reject(new TypeError('The upload broke off.'));
        request.onabort = () => reject(signal.reason ?? new DOMException('Nothing moves.', 'TimeoutError'));
        request.onloadend = () => {
            clearTimeout(timer);
            signal.removeEventListener('abort', stop);
        };
        signal.addEventListener('abort', stop);
        heard();
        request.send(body);
    });
}
