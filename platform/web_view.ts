/** The URL and text of a page in another window. */
export interface WatchedPage {
    url: string;
    /** The content, if it is plain text or JSON. Usually empty for HTML pages. */
    text: string;
}

export interface WebView {
    /** Opens a page in the empty window. */
    open: (url: string) => void;
    /** Returns the page. Undefined while it is loading, or if it belongs to another site, which browsers hide. */
    read: () => WatchedPage | undefined;
    close: () => void;
}

/**
 * Opens a page in a new window, because login pages can't be shown in a frame. Without a URL, the window stays empty
 * until `open` is called. Returns undefined if the browser blocks the window. Safari does that unless it opens directly
 * with the user's tap.
 */
export function openWebView(url = ''): WebView | undefined {
    const view = window.open(url, '_blank');
    if (!view) {
        return undefined;
    }
    // Without this, the page could navigate the app's window.
    view.opener = null;
    return {
        open(href) {
            // Unlike `location`, a link can hide the app's address from the page.
            Object.assign(view.document.createElement('a'), {href, rel: 'noreferrer'}).click();
        },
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
