/*
 * Chooses which posts go into an answer and leaves building the response to the functions in
 * rules/posts/post_lists. The channel, unread and thread routes take their thread options from
 * query flags, while the pinned and saved lists use fixed ones that skip fetching threads. Ids in
 * the path are resolved through the helpers of the neighbouring route modules, whose errors end
 * the request.
 */
import {Preferences} from '@/model/settings/preferences';
import {type Ctx, hasQueryFlag, paginate, type Routes, readPageSize, readPaging} from '../../http';
import {canRead, getReadablePost} from '../../rules/channels/channel_access';
import {markUnread} from '../../rules/channels/reading';
import {
    createPostList,
    getPostPage,
    getPostsAroundUnread,
    getPostsSince,
    WITH_THREADS,
} from '../../rules/posts/post_lists';
import {getReplies} from '../../rules/threads/replies';
import {channelFromPath} from '../channels/channels';
import {editableUserFromPath} from '../users/users';
import {postFromPath} from './posts';

const readThreadOptions = (c: Ctx) => ({
    skipFetchThreads: hasQueryFlag(c, 'skipFetchThreads'),
    collapsedThreads: hasQueryFlag(c, 'collapsedThreads'),
    collapsedThreadsExtended: hasQueryFlag(c, 'collapsedThreadsExtended'),
});

/** The posts of a channel or thread, the pinned and the saved ones, and marking posts as unread. */
export const postLists: Routes = (api, chat) => {
    const {db} = chat;

    api.get('/channels/:channel_id/posts', c => {
        const user = c.get('user');
        const {id} = channelFromPath(chat, c);
        const since = Number(c.req.query('since'));
        // A missing or non-numeric since gives NaN, which is falsy like 0, so these cases go on to
        // paging. With a usable since, the paging and neighbour parameters are not read.
        if (since) {
            return c.json(getPostsSince(chat, user, id, since, readThreadOptions(c)));
        }
        // An absent or empty parameter means no neighbour. A given id must name a post that the
        // user may read, or the request fails.
        const neighbour = (name: string) => {
            const postId = c.req.query(name);
            return postId ? getReadablePost(chat, user, postId) : undefined;
        };
        const page = {...readPaging(c), before: neighbour('before'), after: neighbour('after')};
        return c.json(getPostPage(chat, user, id, page, readThreadOptions(c)));
    });

    api.get('/users/:user_id/channels/:channel_id/posts/unread', c => {
        const limits = {before: readPageSize(c, 'limit_before', 0), after: readPageSize(c, 'limit_after', 0)};
        const user = editableUserFromPath(chat, c);
        return c.json(getPostsAroundUnread(chat, user, channelFromPath(chat, c).id, limits, readThreadOptions(c)));
    });

    api.get('/channels/:channel_id/pinned', c => {
        const all = db.channelPosts.get(channelFromPath(chat, c).id) ?? [];
        // A non-zero delete_at marks a deleted post, which may still be in the channel's list.
        const pinned = all.filter(post => post.is_pinned && !post.delete_at);
        return c.json(createPostList(chat, c.get('user'), pinned, {...WITH_THREADS, skipFetchThreads: true}));
    });

    api.get('/posts/:post_id/thread', c => {
        const post = postFromPath(chat, c);
        // The path may name a reply or the root itself. If the lookup by root_id finds nothing,
        // the post serves as the root, so both requests give the same thread.
        const root = db.posts.get(post.root_id) ?? post;
        // Reversing puts the root last and turns round the order in which getReplies returns the
        // replies.
        const thread = [root, ...getReplies(chat, root.id)].reverse();
        return c.json(createPostList(chat, c.get('user'), thread, readThreadOptions(c)));
    });

    api.get('/users/:user_id/posts/flagged', c => {
        const user = editableUserFromPath(chat, c);
        const channelId = c.req.query('channel_id');
        const teamId = c.req.query('team_id');
        // A saved post is a preference whose name holds the post's id. Preferences for posts that
        // no longer exist are dropped by flatMap.
        const saved = [...(db.preferences.get(user.id)?.values() ?? [])]
            .filter(({category}) => category === Preferences.CATEGORY_FLAGGED_POST)
            .flatMap(({name}) => db.posts.get(name) ?? [])
            .filter(post => {
                // Being saved gives no access, so the channel is checked again on each request. A
                // channel with an empty team_id passes for whichever team is asked for.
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
        // Paging comes after filtering and sorting, so a page is not shortened by hidden posts and
        // the newest come first.
        return c.json(createPostList(chat, user, paginate(c, saved), {...WITH_THREADS, skipFetchThreads: true}));
    });

    api.post('/users/:user_id/posts/:post_id/set_unread', c =>
        c.json(markUnread(chat, editableUserFromPath(chat, c), postFromPath(chat, c))),
    );
};
