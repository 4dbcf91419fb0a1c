import {DAY_MS, HOUR_MS, MINUTE_MS} from './history';

/** A line below a message that begins with "^": a reaction, an attached file, or a change such as "pinned". */
export type Note = [name: string, words: string[]];

export interface Line {
    /** Milliseconds before the present. */
    ago: number;
    username: string;
    text: string;
    isReply: boolean;
    notes: Note[];
}

const MOVES = ['joins', 'leaves', 'adds', 'removes'] as const;

/** Users who join or leave a channel, or whom the user `by` adds or removes. */
export interface Move {
    ago: number;
    kind: (typeof MOVES)[number];
    names: string[];
    by?: string;
}

export interface Script {
    /** The fields at the top of the file, such as "title" and "members". */
    about: Partial<Record<string, string>>;
    lines: Line[];
    moves: Move[];
}

const SECOND_MS = 1000;
const UNITS: Record<string, number> = {minute: MINUTE_MS, hour: HOUR_MS, day: DAY_MS};

/** Splits a text at spaces and commas. */
export const splitWords = (text = ''): string[] => text.split(/[\s,]+/).filter(Boolean);

/** Converts "9 days ago, 09:14" or "40 minutes ago" to milliseconds before the present. Throws for other texts. */
export function parseAgo(text: string, present: number): number {
    const [, count, unit = '', hours, minutes] = /^(\d+) (minute|hour|day)s? ago(?:, (\d\d):(\d\d))?/.exec(text) ?? [];
    const ago = Number(count) * (UNITS[unit] ?? Number.NaN);
    if (Number.isNaN(ago)) {
        throw new Error(`"${text}" is no time.`);
    }
    if (hours === undefined) {
        return ago;
    }
    return present - new Date(present - ago).setHours(Number(hours), Number(minutes), 0, 0);
}

/** The time in milliseconds until the next message, which depends on the length of this one. */
const getPauseAfter = (text: string): number => 20 * SECOND_MS + text.length * 60;

/**
 * Parses a conversation in this format, and throws if a line doesn't fit:
 *
 *     == 9 days ago, 09:14
 *     ben: A message, which goes on
 *         in lines that are indented.
 *     ^ tada: maya ines
 *     > maya: A reply in the thread of the last message.
 *     * joins: kofi
 *     * maya adds: zoe noah
 */
export function parseScript(source: string, present: number): Script {
    const about: Script['about'] = {};
    const lines: Line[] = [];
    const moves: Move[] = [];
    let ago = Number.NaN;
    for (const row of source.split('\n')) {
        const last = lines.at(-1);
        const [, mark = '', name = '', text = ''] = /^([>^] )?([a-z0-9_+.]+): ?(.*)$/.exec(row) ?? [];
        const [, by, verb, names] = /^\* (?:(\S+) )?(\w+): (.+)$/.exec(row) ?? [];
        const kind = MOVES.find(known => known === verb);
        if (row.startsWith('== ')) {
            ago = parseAgo(row.slice(3), present);
        } else if (kind) {
            moves.push({ago, kind, names: splitWords(names), by});
            ago = Math.max(ago - SECOND_MS, SECOND_MS);
        } else if (last && (row === '' || row.startsWith('    '))) {
            last.text += `\n${row.slice(4)}`;
        } else if (Number.isNaN(ago) && name) {
            about[name] = text;
        } else if (last && row.startsWith('^ ')) {
            last.notes.push([name || row.slice(2), splitWords(text)]);
        } else if (name) {
            lines.push({ago, username: name, text, isReply: mark === '> ', notes: []});
            ago = Math.max(ago - getPauseAfter(text), SECOND_MS);
        } else if (row !== '') {
            throw new Error(`"${row}" says nothing.`);
        }
    }
    return {about, moves, lines: lines.map(line => ({...line, text: line.text.trim()}))};
}
