import {forbidden, invalidParam, notFound} from '../../errors';
import {done, type Routes, readRecord, text, userIdOf} from '../../http';
import {readablePost} from '../../rules/channels/channel_access';
import {addReaction, removeReaction} from '../../rules/posts/reactions';
import {demand} from '../../rules/users/permissions';
import {postOf} from './posts';

export const reactions: Routes = (api, chat) => {
    const reactionsOf = (postId: string) => chat.db.reactions.get(postId) ?? [];

    api.post('/reactions', async c => {
        const user = c.get('user');
        const body = await readRecord(c);
        const emojiName = text(body, 'emoji_name');
        if (!/^[a-z0-9_+-]{1,64}$/i.test(emojiName)) {
            throw invalidParam('emoji_name');
        }
        if (text(body, 'user_id') !== user.id) {
            throw forbidden();
        }
        const post = readablePost(chat, user, text(body, 'post_id'));
        demand(chat, user, 'add_reaction', {channelId: post.channel_id});
        return c.json(addReaction(chat, user, post, emojiName));
    });

    api.get('/posts/:post_id/reactions', c => c.json(reactionsOf(postOf(chat, c).id)));

    api.delete('/users/:user_id/posts/:post_id/reactions/:emoji_name', c => {
        const user = c.get('user');
        const post = postOf(chat, c);
        const userId = userIdOf(c);
        const permission = userId === user.id ? 'remove_reaction' : 'remove_others_reactions';
        demand(chat, user, permission, {channelId: post.channel_id});
        const reaction = reactionsOf(post.id).find(
            ({user_id, emoji_name}) => user_id === userId && emoji_name === c.req.param('emoji_name'),
        );
        if (!reaction) {
            throw notFound('reaction');
        }
        removeReaction(chat, post, reaction);
        return done(c);
    });
};
