import {parseNeededCustomEmojisFromText} from '@/model/emojis/emojis';
import type {CustomEmojiRecord} from '@/model/emojis/types';
import type {PostRecord, ReactionRecord} from '@/model/posts/types';
import {Preferences} from '@/model/settings/preferences';
import {getConfig} from '@/store/selectors/config';
import {createIdsSelector, createSelector} from '@/store/selectors/create_selector';
import {get} from '@/store/selectors/settings/preferences';
import type {GlobalState} from '@/store/state';
import type {ById} from '@/utils/records';

const NONE: ById<CustomEmojiRecord> = {};

const getAllCustomEmojis = (state: GlobalState) => state.entities.emojis.customEmoji;

const areCustomEmojisEnabled = (state: GlobalState): boolean => getConfig(state).EnableCustomEmoji === 'true';

/** The loaded custom emoji by id. Empty if the server has them disabled. */
export const getCustomEmojis = (state: GlobalState): ById<CustomEmojiRecord> =>
    areCustomEmojisEnabled(state) ? getAllCustomEmojis(state) : NONE;

export const getCustomEmojisByName = createSelector(
    [getCustomEmojis],
    emojis => new Map(Object.values(emojis).map(emoji => [emoji.name, emoji])),
);

/**
 * The recently used emoji that can still be shown: custom ones may be disabled by now. `builtIn` has the names of the
 * system's emoji. All recent ones are returned until it is loaded.
 */
export const getRecentEmojis = createIdsSelector(
    [
        (state: GlobalState) => state.views.recentEmojis,
        getCustomEmojisByName,
        (_state: GlobalState, builtIn?: ReadonlyMap<string, number>) => builtIn,
    ],
    (names, customEmojis, builtIn) => names.filter(name => !builtIn || builtIn.has(name) || customEmojis.has(name)),
);

/** Names for which the server has no custom emoji. */
export const getMissingEmojiNames = (state: GlobalState): Set<string> => state.entities.emojis.nonExistentEmoji;

/**
 * Whether the app has yet to ask the server if there is a custom emoji with this name. Doesn't check if the system has
 * an emoji with this name.
 */
export const isCustomEmojiUnknown = (state: GlobalState, name: string): boolean =>
    areCustomEmojisEnabled(state) && !getCustomEmojisByName(state).has(name) && !getMissingEmojiNames(state).has(name);

/** The names between colons in a text that are neither stored nor known to be missing. */
export const getNeededEmojisInText = (state: GlobalState, text: string): Set<string> =>
    parseNeededCustomEmojisFromText(text, getCustomEmojisByName(state), getMissingEmojiNames(state));

interface Attachment {
    fields?: Array<{value?: unknown}> | null;
    pretext?: string;
    text?: string;
}

function textsOf({message, props}: PostRecord): unknown[] {
    const attachments: Attachment[] = Array.isArray(props?.attachments) ? props.attachments : [];
    return [
        message,
        ...attachments.flatMap(({fields, pretext, text}) => [
            ...(fields?.map(({value}) => value) ?? []),
            pretext,
            text,
        ]),
    ];
}

/**
 * The names in posts for which to request custom emoji, those of built-in emoji included. None if the server has custom
 * emoji disabled, or if the first post has metadata, as the server then sends the emoji, too.
 */
export const getNeededCustomEmojis = (state: GlobalState, posts: readonly PostRecord[]): Set<string> =>
    areCustomEmojisEnabled(state) && !posts[0]?.metadata
        ? getNeededEmojisInText(state, posts.flatMap(textsOf).join(' '))
        : new Set();

export const getUserSkinTone = (state: GlobalState): string =>
    get(state, Preferences.CATEGORY_EMOJI, Preferences.EMOJI_SKINTONE, 'default');

/** The number of different emoji among a post's reactions. */
export const selectEmojisCountFromReactions = createSelector(
    [(reactions?: ById<ReactionRecord> | null) => reactions],
    reactions => new Set(Object.values(reactions ?? {}).map(reaction => reaction.emoji_name)).size,
);
