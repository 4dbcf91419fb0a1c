/*
 * Adds, removes and lists the reactions to posts. Adding sends the emoji's name in the body, but
 * removing has it in the path, where `+1` is encoded as `%2B1`. Only the two changes are tracked,
 * with the post's id.
 */
import type {ClientCore} from './core';
import {path} from './path';
import {noData, reactionShape} from './response_shapes';
import {list} from './shape';

export const ReactionsMixin = (api: ClientCore) => ({
    addReaction: (user_id: string, post_id: string, emoji_name: string) =>
        api
            .track('api_reactions_save', {post_id})
            .post(reactionShape, path`/reactions`, {user_id, post_id, emoji_name}),
    removeReaction: (userId: string, post_id: string, emojiName: string) =>
        api
            .track('api_reactions_delete', {post_id})
            .delete(noData, path`/users/${userId}/posts/${post_id}/reactions/${emojiName}`),
    getReactionsForPost: (postId: string) => api.get(list(reactionShape), path`/posts/${postId}/reactions`),
});
