/*
 * Adds, lists and removes emoji reactions, which db.reactions holds as an array for each post id.
 * Adding takes its ids from the body, the other routes from the path. The post is resolved before
 * the permission for its channel is checked, and removal first finds the stored reaction, because
 * removeReaction takes that record and not a name.
 */
import {forbidden, invalidParam, notFound} from '../../errors';
import {type Routes, readRecord, sendOk, textField, userIdFromPath} from '../../http';
import {getReadablePost} from '../../rules/channels/channel_access';
import {assertPermission} from '../../rules/permissions';
import {addReaction, removeReaction} from '../../rules/posts/reactions';
import {postFromPath} from './posts';

export const reactions: Routes = (api, chat) => {
    const reactionsOf = (postId: string) => chat.db.reactions.get(postId) ?? [];

    api.post('/reactions', async c => {
        const user = c.get('user');
        const body = await readRecord(c);
        const emojiName = textField(body, 'emoji_name');
        // Case does not matter. '+1' passes, while an empty name or one with a space or colon is
        // refused.
        if (!/^[a-z0-9_+-]{1,64}$/i.test(emojiName)) {
            throw invalidParam('emoji_name');
        }
        // The body's user must be the signed-in one, so no permission lets a user react in
        // another's name.
        if (textField(body, 'user_id') !== user.id) {
            throw forbidden();
        }
        const post = getReadablePost(chat, user, textField(body, 'post_id'));
        assertPermission(chat, user, 'add_reaction', {channelId: post.channel_id});
        return c.json(addReaction(chat, user, post, emojiName));
    });

    api.get('/posts/:post_id/reactions', c => c.json(reactionsOf(postFromPath(chat, c).id)));

    api.delete('/users/:user_id/posts/:post_id/reactions/:emoji_name', c => {
        const user = c.get('user');
        const post = postFromPath(chat, c);
        const userId = userIdFromPath(c);
        const permission = userId === user.id ? 'remove_reaction' : 'remove_others_reactions';
        assertPermission(chat, user, permission, {channelId: post.channel_id});
        const reaction = reactionsOf(post.id).find(
            ({user_id, emoji_name}) => user_id === userId && emoji_name === c.req.param('emoji_name'),
        );
        if (!reaction) {
            throw notFound('reaction');
        }
        removeReaction(chat, post, reaction);
        return sendOk(c);
    });
};
