import {Preferences} from '@/model/settings/preferences';
import {type Ctx, flag, paged, pageOf, type Routes} from '../../http';
import {canRead, readablePost} from '../../rules/channels/channel_access';
import {markUnread} from '../../rules/channels/reading';
import {listPosts, pageOfPosts, postsAroundUnread, postsSince, WHOLE_THREADS} from '../../rules/posts/post_lists';
import {liveReplies} from '../../rules/threads/replies';
import {channelOf} from '../channels/channels';
import {editableUser} from '../users/users';
import {postOf} from './posts';

const threadOptions = (c: Ctx) => ({
    skipFetchThreads: flag(c, 'skipFetchThreads'),
    collapsedThreads: flag(c, 'collapsedThreads'),
    collapsedThreadsExtended: flag(c, 'collapsedThreadsExtended'),
});

export const postLists: Routes = (api, chat) => {
    const {db} = chat;

    api.get('/channels/:channel_id/posts', c => {
        const user = c.get('user');
        const {id} = channelOf(chat, c);
        const since = Number(c.req.query('since'));
        if (since) {
            return c.json(postsSince(chat, user, id, since, threadOptions(c)));
        }
        const neighbour = (name: string) => {
            const postId = c.req.query(name);
            return postId ? readablePost(chat, user, postId) : undefined;
        };
        const page = {...pageOf(c), before: neighbour('before'), after: neighbour('after')};
        return c.json(pageOfPosts(chat, user, id, page, threadOptions(c)));
    });

    api.get('/users/:user_id/channels/:channel_id/posts/unread', c => {
        const limit = (name: string) => Number(c.req.query(name)) || 0;
        const limits = {before: limit('limit_before'), after: limit('limit_after')};
        const user = editableUser(chat, c);
        return c.json(postsAroundUnread(chat, user, channelOf(chat, c).id, limits, threadOptions(c)));
    });

    api.get('/channels/:channel_id/pinned', c => {
        const all = db.channelPosts.get(channelOf(chat, c).id) ?? [];
        const pinned = all.filter(post => post.is_pinned && !post.delete_at).reverse();
        return c.json(listPosts(chat, c.get('user'), pinned, {...WHOLE_THREADS, skipFetchThreads: true}));
    });

    api.get('/posts/:post_id/thread', c => {
        const post = postOf(chat, c);
        const root = db.posts.get(post.root_id) ?? post;
        const thread = [root, ...liveReplies(chat, root.id)].reverse();
        return c.json(listPosts(chat, c.get('user'), thread, threadOptions(c)));
    });

    api.get('/users/:user_id/posts/flagged', c => {
        const user = editableUser(chat, c);
        const channelId = c.req.query('channel_id');
        const teamId = c.req.query('team_id');
        const saved = [...(db.preferences.get(user.id)?.values() ?? [])]
            .filter(({category}) => category === Preferences.CATEGORY_FLAGGED_POST)
            .flatMap(({name}) => db.posts.get(name) ?? [])
            .filter(post => {
                const channel = db.channels.get(post.channel_id);
                return (
                    channel !== undefined &&
                    !post.delete_at &&
                    canRead(chat, user, channel) &&
                    (!channelId || channelId === channel.id) &&
                    (!teamId || teamId === channel.team_id || channel.team_id === '')
                );
            })
            .sort((a, b) => b.create_at - a.create_at);
        return c.json(listPosts(chat, user, paged(c, saved), {...WHOLE_THREADS, skipFetchThreads: true}));
    });

    api.post('/users/:user_id/posts/:post_id/set_unread', c =>
        c.json(markUnread(chat, editableUser(chat, c), postOf(chat, c))),
    );
};
