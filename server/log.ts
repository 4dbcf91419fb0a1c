const MINUTE_MS = 60_000;
const MAX_LINES = 3;
const MAX_LINE_LENGTH = 2000;

/** Writes a line with the time. */
export const log = (line: string): void => console.info(`${new Date().toISOString()} ${line}`);

/**
 * Creates a function that writes lines about what clients can cause at will: each text once a minute, and a few lines a
 * minute at most. Cuts long ones.
 */
export function createLimitedLog(): (line: string) => void {
    const recent = new Set<string>();
    let start = 0;
    return text => {
        // Control characters could change what the terminal shows.
        const line = text.slice(0, MAX_LINE_LENGTH).replace(/\p{Cc}+/gu, ' ');
        if (Date.now() - start > MINUTE_MS) {
            start = Date.now();
            recent.clear();
        }
        if (recent.size < MAX_LINES && !recent.has(line)) {
            recent.add(line);
            log(line);
        }
    };
}
