/*
 * Serves a user's threads in one team and passes changes to their read and follow state on to
 * rules/threads. A thread is named by the id of its root post. The routes for a single thread
 * resolve the team first and then use threadFromPath to tie the thread to it, so a mismatch ends
 * the request before any state changes.
 */
import type {PostRecord} from '@/model/posts/types';
import type {Chat} from '../../chat';
import {invalidUrlParam, notFound} from '../../errors';
import {type Ctx, hasQueryFlag, type Routes, readPageSize, readPaging, sendOk} from '../../http';
import {getReadablePost} from '../../rules/channels/channel_access';
import {followThread, listThreads, readAllThreads, readThread, toThreadRecord} from '../../rules/threads/threads';
import {teamFromPath} from '../teams';
import {editableUserFromPath} from '../users/users';

/** Returns the root post of the thread in the path. Throws if the thread belongs to another team than the path's. */
function threadFromPath(chat: Chat, c: Ctx, teamId: string): PostRecord {
    // Access is checked for the user in the path, who need not be the one signed in.
    const root = getReadablePost(chat, editableUserFromPath(chat, c), c.req.param('thread_id') ?? '');
    const team = chat.db.channels.get(root.channel_id)?.team_id;
    // The id of a reply is not accepted as a thread. A root in a channel without a team passes
    // under any team's path, while one from a team channel needs the matching team.
    if (root.root_id || (team && team !== teamId)) {
        throw notFound('thread');
    }
    return root;
}

/** The threads that a user follows in a team: the list, marking as read, and following. */
export const threads: Routes = (api, chat) => {
    const path = '/users/:user_id/teams/:team_id/threads';
    const threadPath = `${path}/:thread_id`;

    api.get(path, c => {
        return c.json(
            listThreads(chat, editableUserFromPath(chat, c), teamFromPath(chat, c).id, {
                before: c.req.query('before') ?? '',
                after: c.req.query('after') ?? '',
                size: readPageSize(c, 'pageSize', readPaging(c).size),
                since: Number(c.req.query('since')) || 0,
                unread: hasQueryFlag(c, 'unread'),
                deleted: hasQueryFlag(c, 'deleted'),
                extended: hasQueryFlag(c, 'extended'),
            }),
        );
    });

    api.put(`${path}/read`, c => {
        readAllThreads(chat, editableUserFromPath(chat, c), teamFromPath(chat, c).id);
        return sendOk(c);
    });

    api.get(threadPath, c => {
        const root = threadFromPath(chat, c, teamFromPath(chat, c).id);
        return c.json(toThreadRecord(chat, editableUserFromPath(chat, c).id, root, hasQueryFlag(c, 'extended')));
    });

    api.put(`${threadPath}/read/:time`, c => {
        // Number gives NaN for text such as 'abc', which isInteger refuses along with '1.5'. '-1'
        // fails the second test, and 0 is allowed.
        const time = Number(c.req.param('time'));
        if (!Number.isInteger(time) || time < 0) {
            throw invalidUrlParam('timestamp');
        }
        const {id} = teamFromPath(chat, c);
        readThread(chat, editableUserFromPath(chat, c), id, threadFromPath(chat, c, id), time);
        return sendOk(c);
    });

    // PUT and DELETE on the same path share this handler and differ in the state they set.
    const follow = (state: boolean) => (c: Ctx) => {
        const {id} = teamFromPath(chat, c);
        followThread(chat, editableUserFromPath(chat, c), id, threadFromPath(chat, c, id), state);
        return sendOk(c);
    };
    api.put(`${threadPath}/following`, follow(true));
    api.delete(`${threadPath}/following`, follow(false));
};
