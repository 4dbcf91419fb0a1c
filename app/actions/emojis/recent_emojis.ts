import {findSystemEmojis, mayContainEmojis} from '@/model/emojis/emojis';
import type {ActionOf} from '@/store/actions';
import type {Thunk} from '@/store/store';

/* Recently used emoji, which the picker shows first. They are stored on this device only. */

export const addRecentEmoji = (emoji: string): ActionOf<'ADD_RECENT_EMOJI'> => ({type: 'ADD_RECENT_EMOJI', emoji});

/**
 * Adds the emoji that `findSystemEmojis` finds in a sent message to the recently used ones. Does nothing if the emoji
 * table can't be loaded.
 */
export const addRecentUsedEmojisInMessage =
    (message: string): Thunk<Promise<void>> =>
    async dispatch => {
        const table = mayContainEmojis(message) && (await import('@/model/emojis/emoji_table').catch(() => undefined));
        if (table) {
            dispatch({type: 'ADD_RECENT_EMOJI_ARRAY', emojis: findSystemEmojis(message, table)});
        }
    };
