/* Tells the other tabs who has signed in, because all tabs share one session. */

const otherTabs = new BroadcastChannel('corvantis-sign-ins');

export const announceSignIn = (userId: string): void => otherTabs.postMessage(userId);

/** Calls the listener with the user's id after each sign-in in another tab. */
export function onSignIn(listener: (userId: string) => void): void {
    otherTabs.onmessage = ({data}: MessageEvent<string>) => listener(data);
}
