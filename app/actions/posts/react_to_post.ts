import {addRecentEmoji} from '@/actions/emojis/recent_emojis';
import {ignoreNotFound} from '@/actions/optimistic_update';
import {runInQueue} from '@/actions/run_in_queue';
import {type AsyncAction, callServer, tellFailure} from '@/actions/server_call';
import type {Client} from '@/client/client';
import {isOnServer, isSystemMessage} from '@/model/posts/posts';
import {getCurrentUserId} from '@/store/selectors/current';
import {getPost, getPostIdsInCurrentChannel, makeGetPostIdsForThread} from '@/store/selectors/posts/posts';

/**
 * Adds or removes a reaction after earlier requests for it, so that a late answer doesn't undo the next choice. Tells the
 * user if that fails, because the reaction on the screen changes back.
 */
const queueReaction = <T>(postId: string, emojiName: string, call: (client: Client) => Promise<T>): AsyncAction<T> =>
    tellFailure(runInQueue(`reaction ${emojiName} to ${postId}`, callServer(call)), 'mobile.reaction_list.title');

/** Adds a reaction, and the emoji to the recently used ones. */
export const addReaction =
    (postId: string, emojiName: string): AsyncAction =>
    async (dispatch, getState) => {
        dispatch(addRecentEmoji(emojiName));
        const userId = getCurrentUserId(getState());
        const {data, error} = await dispatch(
            queueReaction(postId, emojiName, client => client.addReaction(userId, postId, emojiName)),
        );
        if (!data) {
            return {error};
        }
        // A copy of the post that is newer than the reaction already has it.
        const isStored = (getPost(getState(), postId)?.update_at ?? 0) > (data.create_at ?? 0);
        if (!isStored) {
            dispatch({type: 'RECEIVED_REACTION', data});
        }
        return {data: true};
    };

/** Removes a reaction, which another device of the user may just have removed. */
export const removeReaction =
    (postId: string, emojiName: string): AsyncAction =>
    async (dispatch, getState) => {
        const userId = getCurrentUserId(getState());
        const {error} = await dispatch(
            queueReaction(postId, emojiName, client =>
                ignoreNotFound(client.removeReaction(userId, postId, emojiName)),
            ),
        );
        if (error) {
            return {error};
        }
        dispatch({type: 'REACTION_DELETED', data: {user_id: userId, post_id: postId, emoji_name: emojiName}});
        return {data: true};
    };

const getPostIdsForThread = makeGetPostIdsForThread();

/**
 * Reacts to the newest post of a thread, or of the current channel. Tells the user if there is none. Skips system
 * messages, because reactions to "Ada joined the channel" are not shown.
 */
export const addReactionToLatestPost =
    (emojiName: string, rootId?: string): AsyncAction =>
    async (dispatch, getState, {tell}) => {
        const state = getState();
        const ids = rootId ? getPostIdsForThread(state, rootId) : getPostIdsInCurrentChannel(state);
        const latest = ids?.find(id => {
            const post = getPost(state, id);
            return post && isOnServer(post) && !isSystemMessage(post);
        });
        if (!latest) {
            tell('mobile.post.failed_title');
            return {error: undefined};
        }
        return dispatch(addReaction(latest, emojiName));
    };
