/* Tells the other tabs who has signed in, because all tabs share one session. */

/**
 * Opened by `onSignIn`, not when this file loads: Firefox throws if the site may not store data, and the app could then
 * show no message about that.
 */
let otherTabs: BroadcastChannel;

export const announceSignIn = (userId: string): void => otherTabs.postMessage(userId);

/** Calls the listener with the user's id after each sign-in in another tab. */
export function onSignIn(listener: (userId: string) => void): void {
    otherTabs = new BroadcastChannel('corvantis-sign-ins');
    otherTabs.onmessage = ({data}: MessageEvent<string>) => listener(data);
}
