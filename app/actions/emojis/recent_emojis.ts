import {findSystemEmojis, mayHoldEmojis} from '@/model/emojis/emojis';
import type {ActionOf} from '@/store/actions';
import type {Thunk} from '@/store/store';

/* The emoji that the user used last, which the picker offers first. */

export const addRecentEmoji = (emoji: string): ActionOf<'ADD_RECENT_EMOJI'> => ({type: 'ADD_RECENT_EMOJI', emoji});

/** Leaves out custom emoji. Without their table, the system's are not remembered either. */
export const addRecentUsedEmojisInMessage =
    (message: string): Thunk<Promise<void>> =>
    async dispatch => {
        const table = mayHoldEmojis(message) && (await import('@/model/emojis/emoji_table').catch(() => undefined));
        if (table) {
            dispatch({type: 'ADD_RECENT_EMOJI_ARRAY', emojis: findSystemEmojis(message, table)});
        }
    };
