import {onAppStateChange} from './app_state';

type Reason = 'locked' | 'in the background' | 'closed';

const activeReasons = new Set<Reason>();

/**
 * Hides the screens for a reason, or withdraws that reason. They are visible again when no reason is left. Alerts are
 * never hidden, as they explain what the app waits for.
 */
export function coverScreens(reason: Reason, isCovered = true): void {
    if (isCovered) {
        activeReasons.add(reason);
    } else {
        activeReasons.delete(reason);
    }
    document.documentElement.toggleAttribute('data-covered', activeReasons.size > 0);
}

let removeListener = () => {};

/** Hides the screens while the app is in the background, so that the system's list of open apps doesn't show them. */
export function blurAppScreen(enabled: boolean): void {
    removeListener();
    removeListener = enabled
        ? onAppStateChange(state => coverScreens('in the background', state === 'background'))
        : () => {};
}

/** Closes the app. Browsers often ignore that, so it hides the screens, and restarts when the user returns. */
export function quitApp(): void {
    coverScreens('closed');
    onAppStateChange(state => state === 'active' && location.reload());
    window.close();
}
