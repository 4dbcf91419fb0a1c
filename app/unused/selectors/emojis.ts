import {createIdsSelector, createSelector} from '@/store/selectors/create_selector';
import {getCustomEmojis} from '@/store/selectors/emojis/emojis';
import {getCurrentUserLocale} from '@/store/selectors/settings/i18n';
import type {GlobalState} from '@/store/state';
import {collator} from '@/utils/collation';
import {byId} from '@/utils/records';

/** The result of `getCustomEmojis` as a map. */
export const getCustomEmojisAsMap = createSelector([getCustomEmojis], emojis => new Map(Object.entries(emojis)));

/** The ids of all stored custom emoji, even if the server has them disabled. */
export const getCustomEmojiIdsSortedByName = createIdsSelector(
    [(state: GlobalState) => state.entities.emojis.customEmoji, state => getCurrentUserLocale(state)],
    (emojis, locale) =>
        Object.values(emojis)
            .sort((a, b) => collator(locale).compare(a.name, b.name))
            .map(byId),
);
