import {getCustomEmojisByName} from '@/actions/emojis/custom_emojis';
import {callServer} from '@/actions/server_call';
import type {ReactionRecord} from '@/model/posts/types';
import {isCustomEmojiUnknown} from '@/store/selectors/emojis/emojis';
import type {Thunk} from '@/store/store';

/**
 * Replaces a post's stored reactions by those of the server. Also asks the server for custom emoji with the names in
 * them, but only once for each name.
 */
export const getReactionsForPost =
    (postId: string): Thunk<Promise<ReactionRecord[] | {error: unknown}>> =>
    async (dispatch, getState) => {
        const {data, error} = await dispatch(callServer(client => client.getReactionsForPost(postId)));
        if (!data) {
            return {error};
        }
        const names = new Set(data.map(({emoji_name}) => emoji_name));
        dispatch(getCustomEmojisByName([...names].filter(name => isCustomEmojiUnknown(getState(), name))));
        dispatch({type: 'RECEIVED_REACTIONS', data, postId});
        return data;
    };
