import {
    CategoryMessage,
    CategoryNames,
    CategoryTranslations,
    DEFAULT_SKIN_TONE,
    type EmojiCategory,
    EmojiIndicesByAlias,
    EmojiIndicesByCategory,
    type EmojiRecord,
    Emojis,
} from '@/model/emojis/emoji_table';
import {createIdsSelector, createSelector} from '@/store/selectors/create_selector';
import type {GlobalState} from '@/store/state';
import {getCustomEmojisByName, getRecentEmojis, getUserSkinTone} from './emojis';

/* The content of the emoji picker. It imports the large table of the system's emoji, so import it lazily. */

const ICONS = {
    recent: 'clock-outline',
    'smileys-emotion': 'emoticon-happy-outline',
    'people-body': 'eye-outline',
    'animals-nature': 'leaf-outline',
    'food-drink': 'food-apple',
    'travel-places': 'airplane-variant',
    activities: 'basketball',
    objects: 'lightbulb-outline',
    symbols: 'heart-outline',
    flags: 'flag-outline',
    custom: 'emoticon-custom-outline',
} as const satisfies Record<EmojiCategory, string>;

export interface EmojiItem {
    name: string;
    aliases?: string[];
}

/** The user's skin tone, or the default for an unknown one. */
const getKnownSkinTone = (state: GlobalState): string => {
    const tone = getUserSkinTone(state);
    return EmojiIndicesByCategory.has(tone) ? tone : DEFAULT_SKIN_TONE;
};

const toneOf = ({skin_variations, skins}: EmojiRecord): string | undefined =>
    skin_variations ? DEFAULT_SKIN_TONE : skins?.[0];

/**
 * The names and aliases of the system's emoji, and the names of the loaded custom ones. Emoji with skin tones are
 * included only in the user's skin tone.
 */
export const selectEmojisByName = createIdsSelector(
    [getCustomEmojisByName, getKnownSkinTone],
    (customEmojis, skinTone): string[] => {
        const isOffered = Emojis.map(emoji => [undefined, skinTone].includes(toneOf(emoji)));
        const aliases = [...EmojiIndicesByAlias].filter(([, index]) => isOffered[index]).map(([alias]) => alias);
        return [...new Set([...aliases, ...customEmojis.keys()])];
    },
);

/** The sections of the emoji picker, with their title, icon and emoji (`data`). */
export const selectEmojisBySection = createSelector(
    [getCustomEmojisByName, (state: GlobalState) => getRecentEmojis(state, EmojiIndicesByAlias), getKnownSkinTone],
    (customEmojis, recentEmojis, skinTone) => {
        const toItem = (name: string): EmojiItem => ({name});
        const additions: Partial<Record<EmojiCategory, EmojiItem[]>> = {
            recent: recentEmojis.map(toItem),
            custom: Array.from(customEmojis.keys(), toItem),
        };
        return CategoryNames.filter(key => key !== 'recent' || recentEmojis.length).map(key => {
            const emojis =
                EmojiIndicesByCategory.get(skinTone)
                    ?.get(key)
                    ?.flatMap(index => Emojis[index] ?? []) ?? [];
            return {
                id: CategoryTranslations[key],
                defaultMessage: CategoryMessage[key],
                icon: ICONS[key],
                key,
                data: [
                    ...emojis.map(({short_name, short_names}): EmojiItem => ({name: short_name, aliases: short_names})),
                    ...(additions[key] ?? []),
                ],
            };
        });
    },
);
