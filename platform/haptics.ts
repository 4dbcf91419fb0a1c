/** A light tap that the finger feels, where the device can give one. */
export function hapticFeedback(): void {
    globalThis.navigator?.vibrate?.(10);
}
