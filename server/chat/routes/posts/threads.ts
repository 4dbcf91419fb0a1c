import type {PostRecord} from '@/model/posts/types';
import type {Chat} from '../../chat';
import {invalidUrlParam, notFound} from '../../errors';
import {type Ctx, done, flag, pageOf, type Routes} from '../../http';
import {readablePost} from '../../rules/channels/channel_access';
import {followThread, listThreads, presentThread, readAllThreads, readThread} from '../../rules/threads/threads';
import {teamOf} from '../teams';
import {editableUser} from '../users/users';

/** The thread that the path names, which shows in its own team, or in every one when it belongs to a conversation. */
function threadOf(chat: Chat, c: Ctx, teamId: string): PostRecord {
    const root = readablePost(chat, editableUser(chat, c), c.req.param('thread_id') ?? '');
    const team = chat.db.channels.get(root.channel_id)?.team_id;
    if (root.root_id || (team && team !== teamId)) {
        throw notFound('thread');
    }
    return root;
}

export const threads: Routes = (api, chat) => {
    const path = '/users/:user_id/teams/:team_id/threads';
    const one = `${path}/:thread_id`;

    api.get(path, c => {
        const {size} = pageOf(c);
        return c.json(
            listThreads(chat, editableUser(chat, c), teamOf(chat, c).id, {
                before: c.req.query('before') ?? '',
                after: c.req.query('after') ?? '',
                size: Number(c.req.query('pageSize')) || size,
                since: Number(c.req.query('since')) || 0,
                unread: flag(c, 'unread'),
                deleted: flag(c, 'deleted'),
                extended: flag(c, 'extended'),
            }),
        );
    });

    api.put(`${path}/read`, c => {
        readAllThreads(chat, editableUser(chat, c), teamOf(chat, c).id);
        return done(c);
    });

    api.get(one, c => {
        const root = threadOf(chat, c, teamOf(chat, c).id);
        return c.json(presentThread(chat, editableUser(chat, c).id, root, flag(c, 'extended')));
    });

    api.put(`${one}/read/:time`, c => {
        const time = Number(c.req.param('time'));
        if (!Number.isInteger(time) || time < 0) {
            throw invalidUrlParam('timestamp');
        }
        const {id} = teamOf(chat, c);
        readThread(chat, editableUser(chat, c), id, threadOf(chat, c, id), time);
        return done(c);
    });

    const follow = (state: boolean) => (c: Ctx) => {
        const {id} = teamOf(chat, c);
        followThread(chat, editableUser(chat, c), id, threadOf(chat, c, id), state);
        return done(c);
    };
    api.put(`${one}/following`, follow(true));
    api.delete(`${one}/following`, follow(false));
};
