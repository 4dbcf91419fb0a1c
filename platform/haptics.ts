/** Gives a short vibration, if the device supports it. */
export function hapticFeedback(): void {
    globalThis.navigator?.vibrate?.(10);
}
