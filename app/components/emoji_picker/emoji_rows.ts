import type {EmojiItem} from '@/store/selectors/emojis/emoji_picker';

/** The width of an emoji with its padding. */
const CELL_WIDTH_PX = 51;
const MARGINS_PX = 30;
/** The maximum width of all lists. */
const MAX_WIDTH_PX = 640;

/** Returns the number of emoji in a row, for a window of the given width in pixels. */
export const countColumns = (width: number): number =>
    Math.max(1, Math.floor((Math.min(width, MAX_WIDTH_PX) - MARGINS_PX) / CELL_WIDTH_PX));

export interface EmojiRow {
    key: string;
    items: EmojiItem[];
}

/** Splits the emoji of a section into rows. */
export const toRows = (section: string, items: EmojiItem[], columns: number): EmojiRow[] =>
    Array.from({length: Math.ceil(items.length / columns)}, (_, row) => ({
        key: `${section}-${row * columns}`,
        items: items.slice(row * columns, (row + 1) * columns),
    }));
