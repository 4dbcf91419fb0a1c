import type {EmojiItem} from '@/store/selectors/emojis/emoji_picker';

/** An emoji and the space around it. */
const CELL = 51;
const MARGINS = 30;
/** As wide as lists get. */
const WIDEST = 640;

export const countColumns = (width: number): number =>
    Math.max(1, Math.floor((Math.min(width, WIDEST) - MARGINS) / CELL));

export interface EmojiRow {
    key: string;
    items: EmojiItem[];
}

/** Cuts a section into rows. */
export const toRows = (section: string, items: EmojiItem[], columns: number): EmojiRow[] =>
    Array.from({length: Math.ceil(items.length / columns)}, (_, row) => ({
        key: `${section}-${row * columns}`,
        items: items.slice(row * columns, (row + 1) * columns),
    }));
