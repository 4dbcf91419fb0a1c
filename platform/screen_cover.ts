import {onAppStateChange} from './app_state';

type Reason = 'locked' | 'in the background' | 'closed';

const reasons = new Set<Reason>();

/** Takes the screens out of sight. Alerts stay, so that the app can say what it waits for. */
export function coverScreens(reason: Reason, isCovered = true): void {
    if (isCovered) {
        reasons.add(reason);
    } else {
        reasons.delete(reason);
    }
    document.documentElement.toggleAttribute('data-covered', reasons.size > 0);
}

let stopFollowing = () => {};

/** Keeps what the screens show out of the system's list of open apps. */
export function blurAppScreen(enabled: boolean): void {
    stopFollowing();
    stopFollowing = enabled
        ? onAppStateChange(state => coverScreens('in the background', state === 'background'))
        : () => {};
}

/** Few pages may close themselves. Any other shows nothing more, and begins anew when its user comes back to it. */
export function quitApp(): void {
    coverScreens('closed');
    onAppStateChange(state => state === 'active' && location.reload());
    window.close();
}
