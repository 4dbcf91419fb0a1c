/*
 * Adds, removes and loads the reactions to posts. Each action calls the server first and changes
 * the stored reactions only after the call has succeeded, so a refused request leaves them as they
 * were. `serverCall` has already reported a failure when it returns, which is why the actions just
 * hand `error` on to their caller.
 */
import {type AsyncAction, serverCall} from '@/actions/frame';
import type {ReactionRecord} from '@/model/posts/types';
import {getCurrentUserId} from '@/store/selectors/current';
import {getMissingEmojiNames, getCustomEmojisByName as getStoredEmojisByName} from '@/store/selectors/emojis';
import type {Thunk} from '@/store/store';
import {getCustomEmojisByName} from './emojis';

export const addReaction =
    (postId: string, emojiName: string): AsyncAction =>
    async (dispatch, getState) => {
        const userId = getCurrentUserId(getState());
        const {data, error} = await dispatch(serverCall(client => client.addReaction(userId, postId, emojiName)));
        if (!data) {
            return {error};
        }
        dispatch({type: 'RECEIVED_REACTION', data});
        return {data: true};
    };

export const removeReaction =
    (postId: string, emojiName: string): AsyncAction =>
    async (dispatch, getState) => {
        const userId = getCurrentUserId(getState());
        const {error} = await dispatch(serverCall(client => client.removeReaction(userId, postId, emojiName)));
        if (error) {
            return {error};
        }
        // Built from the arguments, because the server's answer isn't used. The user id is the one
        // read before the call, so it matches the request.
        dispatch({type: 'REACTION_DELETED', data: {user_id: userId, post_id: postId, emoji_name: emojiName}});
        return {data: true};
    };

/** Gives the reactions themselves, not a result that holds them. */
export const getReactionsForPost =
    (postId: string): Thunk<Promise<ReactionRecord[] | {error: unknown}>> =>
    async (dispatch, getState) => {
        const {data: received, error} = await dispatch(serverCall(client => client.getReactionsForPost(postId)));
        if (error) {
            return {error};
        }
        // Servers may say "null" for an empty list.
        const data = received ?? [];
        const known = getStoredEmojisByName(getState());
        const missing = getMissingEmojiNames(getState());
        const names = new Set(data.map(reaction => reaction.emoji_name));
        // Not awaited, so the reactions are stored without waiting for their emoji. The set asks
        // once for a name that several users chose, and names already stored or known to be
        // missing are left out.
        dispatch(getCustomEmojisByName([...names].filter(name => !known.has(name) && !missing.has(name))));
        dispatch({type: 'RECEIVED_REACTIONS', data, postId});
        return data;
    };
