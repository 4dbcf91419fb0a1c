/** The URL and text of a page in another window. */
export interface WatchedPage {
    url: string;
    /** The content, if it is plain text or JSON. Usually empty for HTML pages. */
    text: string;
}

export interface WebView {
    /** Returns the page. Undefined while it is loading, or if it belongs to another site, which browsers hide. */
    read: () => WatchedPage | undefined;
    close: () => void;
}

/**
 * Opens a page in a new window, because login pages can't be shown in a frame. Returns undefined if the browser blocks
 * the window.
 */
export function openWebView(url: string): WebView | undefined {
    const view = window.open('', '_blank', 'popup');
    if (!view) {
        return undefined;
    }
    // Without this, the page could navigate the app's window.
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
