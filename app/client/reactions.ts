import * as a from './answers';
import type {ClientCore} from './core';
import {path} from './path';

export const reactions = (api: ClientCore) => ({
    addReaction: (user_id: string, post_id: string, emoji_name: string) =>
        api.track('api_reactions_save', {post_id}).post(a.reaction, path`/reactions`, {user_id, post_id, emoji_name}),
    removeReaction: (userId: string, post_id: string, emojiName: string) =>
        api
            .track('api_reactions_delete', {post_id})
            .delete(a.done, path`/users/${userId}/posts/${post_id}/reactions/${emojiName}`),
    getReactionsForPost: (postId: string) => api.get(a.list(a.reaction), path`/posts/${postId}/reactions`),
});
