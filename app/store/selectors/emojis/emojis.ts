import {parseNeededCustomEmojisFromText} from '@/model/emojis/emojis';
import type {CustomEmojiRecord} from '@/model/emojis/types';
import type {PostRecord, ReactionRecord} from '@/model/posts/types';
import {Preferences} from '@/model/settings/preferences';
import {getConfig} from '@/store/selectors/config';
import {createSelector, createSharedSelector} from '@/store/selectors/memoize/create';
import {get} from '@/store/selectors/settings/preferences';
import type {GlobalState} from '@/store/state';
import type {ById} from '@/utils/records';

const NONE: ById<CustomEmojiRecord> = {};

const getAllCustomEmojis = (state: GlobalState) => state.entities.emojis.customEmoji;

const areCustomEmojisEnabled = (state: GlobalState): boolean => getConfig(state).EnableCustomEmoji === 'true';

export const getCustomEmojis = (state: GlobalState): ById<CustomEmojiRecord> =>
    areCustomEmojisEnabled(state) ? getAllCustomEmojis(state) : NONE;

export const getCustomEmojisByName = createSelector(
    [getCustomEmojis],
    emojis => new Map(Object.values(emojis).map(emoji => [emoji.name, emoji])),
);

/** Names that the server does not know. */
export const getMissingEmojiNames = (state: GlobalState): Set<string> => state.entities.emojis.nonExistentEmoji;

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

/** Servers that send metadata with their posts send the custom emoji with it. */
export const getNeededCustomEmojis = (state: GlobalState, posts: readonly PostRecord[]): Set<string> =>
    areCustomEmojisEnabled(state) && !posts[0]?.metadata
        ? getNeededEmojisInText(state, posts.flatMap(textsOf).join(' '))
        : new Set();

export const getUserSkinTone = (state: GlobalState): string =>
    get(state, Preferences.CATEGORY_EMOJI, Preferences.EMOJI_SKINTONE, 'default');

/** How many different emoji a post's reactions show. */
export const selectEmojisCountFromReactions = createSharedSelector(
    [(reactions?: ById<ReactionRecord> | null) => reactions],
    reactions => new Set(Object.values(reactions ?? {}).map(reaction => reaction.emoji_name)).size,
);
