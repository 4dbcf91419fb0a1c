/** What the app can see of a page that it watches. */
export interface WatchedPage {
    url: string;
    /** Of an answer that is no page, such as JSON. */
    text: string;
}

export interface WebView {
    /** Nothing while the page loads or belongs to another site, since browsers keep those to themselves. */
    read: () => WatchedPage | undefined;
    close: () => void;
}

/** Shows a page in a window of its own: pages where people sign in refuse to be framed. */
export function openWebView(url: string): WebView | undefined {
    const view = window.open('', '_blank', 'popup');
    if (!view) {
        return undefined;
    }
    // The page is watched, and has no way to steer the app in turn.
    view.opener = null;
    view.location.href = url;
    return {
        read() {
            try {
                const {document, location} = view;
                return document.readyState === 'complete'
                    ? {url: location.href, text: document.querySelector('pre')?.textContent ?? ''}
                    : undefined;
            } catch {
                return undefined;
            }
        },
        close: () => view.close(),
    };
}
