import {addRecentEmoji} from '@/actions/emojis/recent_emojis';
import {ignoreNotFound} from '@/actions/optimistic_update';
import {runInQueue} from '@/actions/run_in_queue';
import {type AsyncAction, callServer, tellFailure} from '@/actions/server_call';
import type {Client} from '@/client/client';
import {getReactionsByName} from '@/model/emojis/reactions';
import {findPosts, isOnServer, isPostEphemeral, isSystemMessage} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import {getCurrentUserId} from '@/store/selectors/current';
import {
    getAllPosts,
    getPost,
    getPostIdsInCurrentChannel,
    getReactionsForPosts,
    getSentPostId,
    makeGetPostIdsForThread,
} from '@/store/selectors/posts/posts';
import type {Thunk} from '@/store/store';
import {getSendQueue} from './outbox';

/** All names of an emoji, the usual one first. Only the given one if the emoji table can't be loaded. */
async function getNames(emojiName: string): Promise<string[]> {
    const table = await import('@/model/emojis/emoji_table').catch(() => undefined);
    return table?.getEmojiByName(emojiName)?.short_names ?? [emojiName];
}

/**
 * Adds or removes a reaction after earlier requests for it, so that a late answer doesn't undo the next choice. Tells the
 * user if that fails, because the reaction on the screen changes back.
 */
const queueReaction = <T>(postId: string, names: string[], call: (client: Client) => Promise<T>): AsyncAction<T> =>
    tellFailure(runInQueue(`reaction ${names.join()} to ${postId}`, callServer(call)), 'mobile.reaction_list.title');

/**
 * Adds a reaction, and the emoji to the recently used ones. An emoji can have several names, such as "+1" and "thumbsup",
 * and servers count each name by itself. So the reaction uses the name that the post already has.
 */
export const addReaction =
    (postId: string, chosenName: string): AsyncAction =>
    async (dispatch, getState) => {
        const names = await getNames(chosenName);
        const [usualName = chosenName] = names;
        dispatch(addRecentEmoji(usualName));
        const onPost = getReactionsByName(getReactionsForPosts(getState()).get(postId));
        const emojiName = [chosenName, ...names].find(name => onPost.has(name)) ?? usualName;
        const userId = getCurrentUserId(getState());
        const {data, error} = await dispatch(
            queueReaction(postId, names, client => client.addReaction(userId, postId, emojiName)),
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
        const names = await getNames(emojiName);
        const userId = getCurrentUserId(getState());
        const {error} = await dispatch(
            queueReaction(postId, names, client => ignoreNotFound(client.removeReaction(userId, postId, emojiName))),
        );
        if (error) {
            return {error};
        }
        dispatch({type: 'REACTION_DELETED', data: {user_id: userId, post_id: postId, emoji_name: emojiName}});
        return {data: true};
    };

/** Waits until the user's post has been sent, and returns its id on the server, or undefined if it could not be sent. */
const waitUntilSent =
    (post: PostRecord): Thunk<Promise<string | undefined>> =>
    async (dispatch, getState) => {
        await dispatch(runInQueue(getSendQueue(post), async () => ({data: true})));
        return getSentPostId(getState(), post.id);
    };

const getPostIdsForThread = makeGetPostIdsForThread();

/**
 * Reacts to the newest post of a thread, or of the current channel, also if the user has only just written it. Tells the
 * user if there is none. Skips failed posts, and system messages, because reactions to "Ada joined the channel" are not
 * shown.
 */
export const addReactionToLatestPost =
    (emojiName: string, rootId?: string): AsyncAction =>
    async (dispatch, getState, {tell}) => {
        const state = getState();
        const ids = rootId ? getPostIdsForThread(state, rootId) : getPostIdsInCurrentChannel(state);
        const latest = findPosts(getAllPosts(state), ids ?? []).find(
            post => !post.failed && !isPostEphemeral(post) && !isSystemMessage(post),
        );
        const postId = latest && (isOnServer(latest) ? latest.id : await dispatch(waitUntilSent(latest)));
        if (!postId) {
            tell('mobile.post.failed_title');
            return {error: undefined};
        }
        return dispatch(addReaction(postId, emojiName));
    };
