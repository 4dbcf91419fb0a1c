/* Links that lead into the app. They are addresses below its own, which is where it opens without one. */

interface LaunchQueue {
    setConsumer: (consumer: (launch: {targetURL?: string}) => void) => void;
}

const {launchQueue} = globalThis as {launchQueue?: LaunchQueue};

const isLink = (address: string): boolean => new URL(address).pathname !== '/';

let initial = '';

/** The link that opened the app, if any. It counts once: a reload does not follow it again. */
export function takeInitialURL(): string {
    if (!isLink(location.href)) {
        return '';
    }
    initial = location.href;
    history.replaceState(history.state, '', '/');
    return initial;
}

/** Hears of links that are opened while the app runs. */
export function onURLOpened(listener: (url: string) => void): void {
    launchQueue?.setConsumer(({targetURL = ''}) => {
        // An installed app is told of its own start, too.
        if (targetURL && targetURL !== initial && isLink(targetURL)) {
            listener(targetURL);
        }
        initial = '';
    });
}
