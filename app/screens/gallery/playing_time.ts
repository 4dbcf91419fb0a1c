/** A place in a recording, from whole seconds: "01:05", and with hours "01:02:05". */
export function formatPlayingTime(seconds: number): string {
    const parts = [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60, Math.floor(seconds) % 60];
    return parts
        .slice(seconds < 3600 ? 1 : 0)
        .map(part => String(part).padStart(2, '0'))
        .join(':');
}
