/** Formats a duration: "01:05", and with hours "01:02:05", or "1:02:05" with one hour digit. */
export function formatPlayingTime(seconds: number, hourDigits = 2): string {
    const parts = [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60, Math.floor(seconds) % 60];
    return parts
        .map((part, index) => String(part).padStart(index ? 2 : hourDigits, '0'))
        .slice(seconds < 3600 ? 1 : 0)
        .join(':');
}
