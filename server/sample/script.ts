import {DAY, HOUR, MINUTE} from './history';

/** What follows a message in the lines that begin with "^": reactions, files and marks, each with its words. */
export type Note = [name: string, words: string[]];

export interface Line {
    /** Milliseconds before the present. */
    ago: number;
    who: string;
    text: string;
    isReply: boolean;
    notes: Note[];
}

const MOVES = ['joins', 'leaves', 'adds', 'removes'] as const;

/** Someone comes or goes, or is brought or sent by someone else. */
export interface Move {
    ago: number;
    kind: (typeof MOVES)[number];
    names: string[];
    by?: string;
}

export interface Script {
    /** What the channel is, from the lines at the top. */
    about: Partial<Record<string, string>>;
    lines: Line[];
    moves: Move[];
}

const SECOND = 1000;
const UNITS: Record<string, number> = {minute: MINUTE, hour: HOUR, day: DAY};

export const wordsOf = (text = ''): string[] => text.split(/[\s,]+/).filter(Boolean);

/** "9 days ago, 09:14" or "40 minutes ago", in milliseconds before the present. */
export function readAgo(text: string, present: number): number {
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

/** People need a while to read and to write. */
const pause = (text: string): number => 20 * SECOND + text.length * 60;

/**
 * Reads a conversation written down like this:
 *
 *     == 9 days ago, 09:14
 *     ben: A message, which goes on
 *         in lines that are indented.
 *     ^ tada: maya ines
 *     > maya: A reply in the thread of the last message.
 *     * joins: kofi
 *     * maya adds: zoe noah
 */
export function readScript(source: string, present: number): Script {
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
            ago = readAgo(row.slice(3), present);
        } else if (kind) {
            moves.push({ago, kind, names: wordsOf(names), by});
            ago = Math.max(ago - SECOND, SECOND);
        } else if (last && (row === '' || row.startsWith('    '))) {
            last.text += `\n${row.slice(4)}`;
        } else if (Number.isNaN(ago) && name) {
            about[name] = text;
        } else if (last && row.startsWith('^ ')) {
            last.notes.push([name || row.slice(2), wordsOf(text)]);
        } else if (name) {
            lines.push({ago, who: name, text, isReply: mark === '> ', notes: []});
            ago = Math.max(ago - pause(text), SECOND);
        } else if (row !== '') {
            throw new Error(`"${row}" says nothing.`);
        }
    }
    return {about, moves, lines: lines.map(line => ({...line, text: line.text.trim()}))};
}
