import emojis from 'emoji-datasource/emoji.json' with {type: 'json'};

/**
 * `names` are separated by spaces. `image` and `variants` are the code points of the emoji and of its skin tones:
 * lower-case hexadecimal numbers without leading zeros, joined by "-".
 */
export type EmojiData = [category: string, names: string, image: string, ...variants: string[]];

const toImage = ({unified}: {unified: string}): string => unified.toLowerCase().replace(/\b0+/g, '');

/** The system's emoji in display order. The build evaluates this list, so the app doesn't load the whole package. */
export const EMOJI_DATA: EmojiData[] = emojis
    .sort((a, b) => a.sort_order - b.sort_order)
    .map(emoji => [
        emoji.category,
        emoji.short_names.join(' '),
        toImage(emoji),
        ...Object.values(emoji.skin_variations ?? {}).map(toImage),
    ]);
