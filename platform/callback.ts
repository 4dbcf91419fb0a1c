/*
 * Lets a page in another window return to the app, as single sign-on does. The other page opens "/callback.html", which sends
 * its query to the app and closes when the app has handled it.
 */

export interface Callback {
    /** The URL for the other page to open at the end. */
    url: string;
    /** Closes the other page if that has opened the URL. Otherwise stops waiting for it. */
    stop: () => void;
}

/**
 * Creates a URL that another page can open once, and passes its query on to `onCallback`. The URL has a random id, so that no
 * other pages can call it.
 */
export function awaitCallback(onCallback: (query: URLSearchParams) => void): Callback {
    const id = Array.from(crypto.getRandomValues(new Uint32Array(4)), part => part.toString(36)).join('');
    const channel = new BroadcastChannel(`callback ${id}`);
    let isWaiting = true;
    channel.onmessage = ({data}: MessageEvent<string>) => {
        channel.onmessage = null;
        onCallback(new URLSearchParams(data));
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
