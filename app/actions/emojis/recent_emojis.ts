import {findSystemEmojis, mayHoldEmojis} from '@/model/emojis/emojis';
import type {ActionOf} from '@/store/actions';
import {getPostIdsInCurrentChannel, makeGetPostIdsForThread} from '@/store/selectors/posts';
import type {Thunk} from '@/store/store';
import * as reactions from './reactions';

/* The emoji that the user used last, which the picker offers first. */

export const addRecentEmoji = (emoji: string): ActionOf<'ADD_RECENT_EMOJI'> => ({type: 'ADD_RECENT_EMOJI', emoji});

export const addReaction =
    (postId: string, emojiName: string): Thunk =>
    dispatch => {
        dispatch(reactions.addReaction(postId, emojiName));
        dispatch(addRecentEmoji(emojiName));
    };

const getPostIdsForThread = makeGetPostIdsForThread();

/** Reacts to the newest post of a thread, or of the current channel; where there is none, to nothing. */
export const addReactionToLatestPost =
    (emojiName: string, rootId?: string): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        const [latest] = rootId
            ? getPostIdsForThread(getState(), rootId)
            : (getPostIdsInCurrentChannel(getState()) ?? []);
        if (latest) {
            dispatch(addReaction(latest, emojiName));
        }
    };

/** Leaves out custom emoji. Without their table, the system's are not remembered either. */
export const addRecentUsedEmojisInMessage =
    (message: string): Thunk<Promise<void>> =>
    async dispatch => {
        const table = mayHoldEmojis(message) && (await import('@/model/emojis/emoji_table').catch(() => undefined));
        if (table) {
            dispatch({type: 'ADD_RECENT_EMOJI_ARRAY', emojis: findSystemEmojis(message, table)});
        }
    };
