import {bringsUpKeyboard} from './keyboard';

const window = globalThis.window as Window | undefined;

export const appVersion = typeof __APP_VERSION__ === 'undefined' ? '0.0.0' : __APP_VERSION__;
export const buildNumber = typeof __BUILD_NUMBER__ === 'undefined' ? '0' : __BUILD_NUMBER__;

export const userAgent = globalThis.navigator?.userAgent ?? '';
/** The version of Android. Empty on other systems. */
export const osVersion = /Android ([\d.]+)/.exec(userAgent)?.[1] ?? '';

/** The shorter side of a phone's screen is below 500 px, that of a laptop with enlarged text can be 540 px. */
export const MIN_TABLET_SIDE_PX = 500;

/** Whether the screen is larger than a phone's. This changes when a phone is unfolded. */
export const isTablet = (): boolean =>
    window !== undefined && Math.min(window.screen.width, window.screen.height) >= MIN_TABLET_SIDE_PX;

/** The folder of the downloaded files in `file_cache.ts`. */
export const cacheDirectory = '/cache';

/** The languages that the user reads, the preferred one first. */
export const deviceLocales = (): readonly string[] => globalThis.navigator?.languages ?? ['en'];

export const deviceTimezone = (): string => Intl.DateTimeFormat().resolvedOptions().timeZone;

/** Returns the width of the screen as the device is held. Safari's `screen.width` is that of an upright device. */
export function screenWidth(): number {
    const {width, height, orientation} = screen;
    // Some browsers lack `orientation`.
    return orientation?.type.startsWith('landscape') ? Math.max(width, height) : width;
}

/** Returns the size of the page in pixels. */
export const windowSize = () => ({height: window?.innerHeight ?? 0, width: window?.innerWidth ?? 0});

/** Longer than the on-screen keyboard takes to close. */
const KEYBOARD_CLOSING_MS = 500;

/** If a turned device shows less than this share of its shorter side, the on-screen keyboard covers the rest. */
const COVERED_SHARE = 0.7;

/**
 * Calls the listener with the page's size when that changes. Ignores the on-screen keyboard, which only reduces the
 * height.
 */
export function onWindowResize(listener: (size: {height: number; width: number}) => void): void {
    let {height, width} = windowSize();
    let shorterSide = Math.min(height, width);
    const update = () => {
        const size = windowSize();
        const focused = document.activeElement;
        const isTyping = focused !== null && bringsUpKeyboard(focused);
        if (isTyping && size.width === width && size.height <= height) {
            return;
        }
        ({height, width} = size);
        // Once the keyboard closes, the page will be about as high as its shorter side was before.
        const isCovered = isTyping && height < COVERED_SHARE * shorterSide;
        if (!isCovered) {
            shorterSide = Math.min(height, width);
        }
        listener({height: isCovered ? shorterSide : height, width});
    };
    addEventListener('resize', update);
    // Going back to the page can show it in a window that was resized meanwhile.
    addEventListener('pageshow', ({persisted}: PageTransitionEvent) => persisted && update());
    // In split screen, another app reduces the height, not the keyboard.
    document.addEventListener('focusout', ({target}) => {
        if (bringsUpKeyboard(target as Element)) {
            setTimeout(update, KEYBOARD_CLOSING_MS);
        }
    });
}
