/* Links to content in the app, such as "https://chat.example.org/team/channels/town-square". The app itself is at "/". */

interface LaunchQueue {
    setConsumer: (consumer: (launch: {targetURL?: string}) => void) => void;
}

const {launchQueue} = globalThis as {launchQueue?: LaunchQueue};

const isLink = (address: string): boolean => new URL(address).pathname !== '/';

let initialURL = '';

/** Returns the link that opened the app, and removes it from the address bar, so that a reload doesn't open it again. */
export function takeInitialURL(): string {
    if (!isLink(location.href)) {
        return '';
    }
    initialURL = location.href;
    history.replaceState(history.state, '', '/');
    return initialURL;
}

/** Calls the listener with links that the user opens while the app is running. */
export function onURLOpened(listener: (url: string) => void): void {
    launchQueue?.setConsumer(({targetURL = ''}) => {
        // An installed app is also called for the link that started it.
        if (targetURL && targetURL !== initialURL && isLink(targetURL)) {
            listener(targetURL);
        }
        initialURL = '';
    });
}
