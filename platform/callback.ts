/*
 * The way back from a page in the browser to the app. No browser lets a page own a scheme such as an app's, so the way
 * leads over a page of this origin. That page is told nothing but hands on its query, and is gone when the app is done.
 */

export interface Callback {
    /** Where the other page has to send the browser in the end. */
    url: string;
    stop: () => void;
}

/** Waits for one call. Its address can't be guessed, so nobody else can make it. */
export function awaitCallback(onCall: (query: URLSearchParams) => void): Callback {
    const id = Array.from(crypto.getRandomValues(new Uint32Array(4)), part => part.toString(36)).join('');
    const channel = new BroadcastChannel(`callback ${id}`);
    let isWaiting = true;
    channel.onmessage = ({data}: MessageEvent<string>) => {
        channel.onmessage = null;
        onCall(new URLSearchParams(data));
    };
    return {
        url: `${location.origin}/callback.html?id=${id}`,
        stop() {
            if (isWaiting) {
                isWaiting = false;
                channel.postMessage('done');
                channel.close();
            }
        },
    };
}
