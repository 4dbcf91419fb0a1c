import {General} from '@/model/general';
import type {PostProps, PostRecord} from '@/model/posts/types';
import type {Chat} from '../../chat';
import type {UserRow} from '../../db';
import {ApiError, invalidParam} from '../../errors';
import {type Ctx, done, type Fields, isRecord, type Routes, readRecord, text} from '../../http';
import {runPostAction} from '../../integrations/post_actions';
import {getChannel, getMember, readablePost} from '../../rules/channels/channel_access';
import {presentPost} from '../../rules/posts/post_view';
import {createPost, deletePost, editPost, pinPost} from '../../rules/posts/posts';
import {can, demand} from '../../rules/users/permissions';

/** The post that the path names, when whoever asks may read it. */
export const postOf = (chat: Chat, c: Ctx): PostRecord =>
    readablePost(chat, c.get('user'), c.req.param('post_id') ?? '');

/** What only the server and its integrations say of a post: who seems to speak, and whom to bring in. */
const RESERVED = [
    'from_webhook',
    'override_username',
    'override_icon_url',
    'override_icon_emoji',
    'use_user_icon',
    'add_channel_member',
];

function readProps({props}: Fields, kept: PostProps = {}): PostProps {
    const sent = props ?? {};
    if (!isRecord(sent)) {
        throw invalidParam('props');
    }
    const isReserved = ([name]: [string, unknown]) => RESERVED.includes(name);
    const own = Object.entries(sent).filter(entry => !isReserved(entry));
    return Object.fromEntries([...own, ...Object.entries(kept).filter(isReserved)]);
}

function readFileIds({file_ids}: Fields): string[] {
    const ids = file_ids ?? [];
    if (!Array.isArray(ids) || !ids.every(id => typeof id === 'string')) {
        throw invalidParam('file_ids');
    }
    return ids;
}

function refuseReadOnly(chat: Chat, user: UserRow, channelId: string): void {
    const isReadOnly = chat.db.config.ExperimentalTownSquareIsReadOnly === 'true';
    if (
        isReadOnly &&
        getChannel(chat, channelId).name === General.DEFAULT_CHANNEL &&
        !can(chat, user, 'manage_system')
    ) {
        throw new ApiError(403, 'api.post.create_post.town_square_read_only', 'This channel is read-only.');
    }
}

/** Authors may change their words for as long as the server's settings allow. */
function demandEditing(chat: Chat, user: UserRow, post: PostRecord): void {
    const isOwn = post.user_id === user.id;
    demand(chat, user, isOwn ? 'edit_post' : 'edit_others_posts', {channelId: post.channel_id});
    if (post.type.startsWith('system_')) {
        throw new ApiError(400, 'api.post.update_post.system_message.app_error', 'Unable to update system message.');
    }
    const limit = Number(chat.db.config.PostEditTimeLimit ?? -1);
    if (limit >= 0 && chat.clock() > post.create_at + limit * 1000) {
        throw new ApiError(
            400,
            'api.post.update_post.permissions_time_limit.app_error',
            `Post edit is only allowed for ${limit} seconds. Please ask your System Administrator for details.`,
        );
    }
}

export const posts: Routes = (api, chat) => {
    const present = (c: Ctx, post: PostRecord) => presentPost(chat, post, {viewerId: c.get('user').id});

    api.post('/posts', async c => {
        const user = c.get('user');
        const body = await readRecord(c);
        const draft = {
            channel_id: text(body, 'channel_id'),
            message: text(body, 'message'),
            root_id: text(body, 'root_id'),
            pending_post_id: text(body, 'pending_post_id'),
            file_ids: readFileIds(body),
            props: readProps(body),
        };
        demand(chat, user, 'create_post', {channelId: draft.channel_id});
        refuseReadOnly(chat, user, draft.channel_id);
        if (draft.message.trim() === '' && draft.file_ids.length === 0) {
            throw invalidParam('message');
        }
        const post = createPost(chat, user, draft);
        return c.json({...present(c, post), pending_post_id: draft.pending_post_id}, 201);
    });

    api.get('/posts/:post_id', c => c.json(present(c, postOf(chat, c))));

    const edit = async (c: Ctx) => {
        const post = postOf(chat, c);
        demandEditing(chat, c.get('user'), post);
        const body = await readRecord(c);
        if (text(body, 'id') !== post.id) {
            throw invalidParam('id');
        }
        const message = body.message === undefined ? post.message : text(body, 'message');
        editPost(chat, post, message, body.props === undefined ? post.props : readProps(body, post.props));
        return c.json(present(c, post));
    };
    api.put('/posts/:post_id', edit);
    api.put('/posts/:post_id/patch', edit);

    api.delete('/posts/:post_id', c => {
        const user = c.get('user');
        const post = postOf(chat, c);
        const permission = post.user_id === user.id ? 'delete_post' : 'delete_others_posts';
        demand(chat, user, permission, {channelId: post.channel_id});
        deletePost(chat, post);
        return done(c);
    });

    const pin = (isPinned: boolean) => (c: Ctx) => {
        const post = postOf(chat, c);
        getMember(chat, post.channel_id, c.get('user').id);
        pinPost(chat, post, isPinned);
        return done(c);
    };
    api.post('/posts/:post_id/pin', pin(true));
    api.post('/posts/:post_id/unpin', pin(false));

    api.post('/posts/:post_id/actions/:action_id', async c => {
        const post = postOf(chat, c);
        const chosen = text(await readRecord(c), 'selected_option');
        return c.json(runPostAction(chat, c.get('user'), post, c.req.param('action_id'), chosen));
    });

    api.get('/posts/:post_id/files/info', c => c.json(present(c, postOf(chat, c)).metadata?.files));
};
