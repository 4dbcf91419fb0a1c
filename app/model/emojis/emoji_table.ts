import {EMOJI_DATA} from './emoji_data';

/* The system's emoji. This table is large, so load it with `import()` or `useEmojiTable`. */

export const CategoryMessage = {
    recent: 'Recent',
    'smileys-emotion': 'Smileys & Emotion',
    'people-body': 'People & Body',
    'animals-nature': 'Animals & Nature',
    'food-drink': 'Food & Drink',
    'travel-places': 'Travel & Places',
    activities: 'Activities',
    objects: 'Objects',
    symbols: 'Symbols',
    flags: 'Flags',
    custom: 'Custom',
} as const;

export type EmojiCategory = keyof typeof CategoryMessage;

export const CategoryNames = Object.keys(CategoryMessage) as EmojiCategory[];

export const CategoryTranslations = Object.fromEntries(
    CategoryNames.map(category => [category, `emoji_picker.${category}`]),
) as {[C in EmojiCategory]: `emoji_picker.${C}`};

export interface EmojiRecord {
    short_name: string;
    short_names: string[];
    category: EmojiCategory;
    /** Code points: lower-case hexadecimal numbers joined by "-". */
    image?: string;
    /** The picture of an emoji that only this app has. */
    fileName?: string;
    /** The emoji has variants with skin tones. */
    skin_variations?: boolean;
    /** The skin tones of a variant. */
    skins?: string[];
}

export const DEFAULT_SKIN_TONE = 'default';

const SKIN_TONES: Record<string, string> = {
    '1F3FB': 'light_skin_tone',
    '1F3FC': 'medium_light_skin_tone',
    '1F3FD': 'medium_skin_tone',
    '1F3FE': 'medium_dark_skin_tone',
    '1F3FF': 'dark_skin_tone',
};

const ALL_TONES = [DEFAULT_SKIN_TONE, ...Object.keys(SKIN_TONES)];

/** All emoji of the system. The maps below hold positions in this list. */
export const Emojis: EmojiRecord[] = [];
export const EmojiIndicesByAlias = new Map<string, number>();
export const EmojiIndicesByUnicode = new Map<string, number>();
/** Skin tone to category to the emoji that the picker shows there. */
export const EmojiIndicesByCategory = new Map(
    ALL_TONES.map(tone => [tone, new Map(CategoryNames.map(category => [category, [] as number[]]))]),
);

function add(emoji: Omit<EmojiRecord, 'short_name'>, tones: string[]): void {
    const index = Emojis.push({short_name: emoji.short_names[0] ?? '', ...emoji}) - 1;
    for (const alias of emoji.short_names) {
        EmojiIndicesByAlias.set(alias, index);
    }
    if (emoji.image) {
        EmojiIndicesByUnicode.set(emoji.image, index);
    }
    for (const tone of tones) {
        EmojiIndicesByCategory.get(tone)?.get(emoji.category)?.push(index);
    }
}

const categoriesByTitle = new Map<string, EmojiCategory>(
    CategoryNames.map(category => [CategoryMessage[category], category]),
);

for (const [title, names, image, ...variants] of EMOJI_DATA) {
    const category = categoriesByTitle.get(title);
    if (!category) {
        // The skin tones themselves are no emoji to choose.
        continue;
    }
    const short_names = names.split(' ');
    const skin_variations = variants.length > 0;
    add({short_names, category, image, skin_variations}, skin_variations ? [DEFAULT_SKIN_TONE] : ALL_TONES);
    for (const variant of variants) {
        const skins = [...new Set(variant.toUpperCase().match(/1F3F[B-F]/g))];
        const suffix = skins.map(tone => `_${SKIN_TONES[tone]}`).join('');
        // The picker leaves out variants that combine different tones. They are found by name.
        const tones = skins.length === 1 ? skins : [];
        add({short_names: short_names.map(name => name + suffix), category, image: variant, skins}, tones);
    }
}
add({short_names: ['halvane'], category: 'custom', fileName: 'halvane.png'}, ALL_TONES);

/** Finds one of the system's emoji by any of its names. */
export const getEmojiByName = (name: string): EmojiRecord | undefined => Emojis[EmojiIndicesByAlias.get(name) ?? -1];
