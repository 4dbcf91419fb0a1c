/*
 * Handles requests on single posts: it reads and validates the body, checks permissions, and
 * leaves the change itself to the functions in rules/posts. Routes with a post id in the path
 * resolve it through postFromPath before their other checks, so a post the user may not read ends
 * the request there. Posts go out through present, which shapes them for the signed-in user.
 */
import {General} from '@/model/general';
import type {PostProps, PostRecord} from '@/model/posts/types';
import type {Chat} from '../../chat';
import type {UserRow} from '../../db';
import {ApiError, invalidParam} from '../../errors';
import {type Ctx, type Fields, isRecord, type Routes, readRecord, sendOk, textField} from '../../http';
import {runPostAction} from '../../integrations/post_actions';
import {assertCount, MAX_FILES_PER_POST, MAX_PROPS_LENGTH} from '../../limits';
import {getChannel, getMember, getReadablePost} from '../../rules/channels/channel_access';
import {assertPermission, hasPermission} from '../../rules/permissions';
import {presentPost} from '../../rules/posts/post_view';
import {createPost, deletePost, editPost, pinPost} from '../../rules/posts/posts';

/** Returns the post in the path. Throws unless the user may read it. */
export const postFromPath = (chat: Chat, c: Ctx): PostRecord =>
    getReadablePost(chat, c.get('user'), c.req.param('post_id') ?? '');

/** The props that only the server and integrations may set, such as another name for the author. */
const RESERVED_PROPS = [
    'from_webhook',
    'override_username',
    'override_icon_url',
    'override_icon_emoji',
    'use_user_icon',
    'add_channel_member',
];

/**
 * Drops reserved props that the client sent, without an error, and carries over those in kept.
 * Other props are replaced, not merged: kept {from_webhook: 'true', a: 1} and sent {from_webhook:
 * 'x', b: 2} give {b: 2, from_webhook: 'true'}.
 */
function readProps({props}: Fields, kept: PostProps = {}): PostProps {
    const sent = props ?? {};
    if (!isRecord(sent)) {
        throw invalidParam('props');
    }
    // The limit applies to the JSON text as sent, so reserved props count towards it even though
    // they are dropped below.
    assertCount('characters in props', JSON.stringify(sent).length, MAX_PROPS_LENGTH);
    const isReserved = ([name]: [string, unknown]) => RESERVED_PROPS.includes(name);
    const own = Object.entries(sent).filter(entry => !isReserved(entry));
    return Object.fromEntries([...own, ...Object.entries(kept).filter(isReserved)]);
}

function readFileIds({file_ids}: Fields): string[] {
    const ids = file_ids ?? [];
    // A Set smaller than the array reveals duplicates: ['a', 'b', 'a'] has a size of 2 against a
    // length of 3 and is refused. A missing or null field has become an empty list and passes.
    if (!Array.isArray(ids) || !ids.every(id => typeof id === 'string') || new Set(ids).size < ids.length) {
        throw invalidParam('file_ids');
    }
    assertCount('files', ids.length, MAX_FILES_PER_POST);
    return ids;
}

/**
 * The setting is text, so nothing but 'true' turns the rule on. It then covers channels with the
 * default channel's name and spares users who hold manage_system.
 */
function assertNotReadOnly(chat: Chat, user: UserRow, channelId: string): void {
    const isReadOnly = chat.db.config.ExperimentalTownSquareIsReadOnly === 'true';
    if (
        isReadOnly &&
        getChannel(chat, channelId).name === General.DEFAULT_CHANNEL &&
        !hasPermission(chat, user, 'manage_system')
    ) {
        throw new ApiError(403, 'api.post.create_post.town_square_read_only', 'This channel is read-only.');
    }
}

/** Throws unless the user may edit the post, and the time limit for edits has not passed. */
function assertCanEdit(chat: Chat, user: UserRow, post: PostRecord): void {
    const isOwn = post.user_id === user.id;
    assertPermission(chat, user, isOwn ? 'edit_post' : 'edit_others_posts', {channelId: post.channel_id});
    // Holding the edit permission is not enough here: system messages are refused to their own
    // author as well.
    if (post.type.startsWith('system_')) {
        throw new ApiError(400, 'api.post.update_post.system_message.app_error', 'Unable to update system message.');
    }
    // Without the setting the limit is -1, and a negative limit means no limit. It is in seconds
    // while the clock and create_at are in milliseconds: with 300, edits pass up to and including
    // create_at + 300000.
    const limit = Number(chat.db.config.PostEditTimeLimit ?? -1);
    if (limit >= 0 && chat.clock() > post.create_at + limit * 1000) {
        throw new ApiError(
            400,
            'api.post.update_post.permissions_time_limit.app_error',
            `Post edit is only allowed for ${limit} seconds. Please ask your System Administrator for details.`,
        );
    }
}

/** Reading, creating, editing, deleting and pinning a post, and the buttons in its attachments. */
export const posts: Routes = (api, chat) => {
    const present = (c: Ctx, post: PostRecord) => presentPost(chat, post, {viewerId: c.get('user').id});

    api.post('/posts', async c => {
        const user = c.get('user');
        const body = await readRecord(c);
        const draft = {
            channel_id: textField(body, 'channel_id'),
            message: textField(body, 'message'),
            root_id: textField(body, 'root_id'),
            pending_post_id: textField(body, 'pending_post_id'),
            file_ids: readFileIds(body),
            props: readProps(body),
        };
        // The draft above is fully parsed first, so a malformed field is reported before a missing
        // permission. The check for an empty message comes after both permission checks.
        assertPermission(chat, user, 'create_post', {channelId: draft.channel_id});
        assertNotReadOnly(chat, user, draft.channel_id);
        // Whitespace alone counts as no text, but a post with a file may go without a message.
        if (draft.message.trim() === '' && draft.file_ids.length === 0) {
            throw invalidParam('message');
        }
        const post = createPost(chat, user, draft);
        // The client's own pending_post_id is sent back so that it can match the new post to its
        // draft.
        return c.json({...present(c, post), pending_post_id: draft.pending_post_id}, 201);
    });

    api.get('/posts/:post_id', c => c.json(present(c, postFromPath(chat, c))));

    // Serves both PUT routes below, so a full update also keeps the message or props if the body
    // leaves them out.
    const edit = async (c: Ctx) => {
        const post = postFromPath(chat, c);
        assertCanEdit(chat, c.get('user'), post);
        const body = await readRecord(c);
        if (textField(body, 'id') !== post.id) {
            throw invalidParam('id');
        }
        const message = body.message === undefined ? post.message : textField(body, 'message');
        // Passing post.props as kept preserves the reserved props through an edit. The answer is
        // built from the same post object, so it relies on editPost changing that object in place.
        editPost(chat, post, message, body.props === undefined ? post.props : readProps(body, post.props));
        return c.json(present(c, post));
    };
    api.put('/posts/:post_id', edit);
    api.put('/posts/:post_id/patch', edit);

    api.delete('/posts/:post_id', c => {
        const user = c.get('user');
        const post = postFromPath(chat, c);
        const permission = post.user_id === user.id ? 'delete_post' : 'delete_others_posts';
        assertPermission(chat, user, permission, {channelId: post.channel_id});
        deletePost(chat, post);
        return sendOk(c);
    });

    // Returns a handler for one state, so both routes share the checks. The result of getMember is
    // not used: it is called to throw for a user without a membership, because being able to read
    // a post does not prove one.
    const pin = (isPinned: boolean) => (c: Ctx) => {
        const post = postFromPath(chat, c);
        getMember(chat, post.channel_id, c.get('user').id);
        pinPost(chat, post, isPinned);
        return sendOk(c);
    };
    api.post('/posts/:post_id/pin', pin(true));
    api.post('/posts/:post_id/unpin', pin(false));

    api.post('/posts/:post_id/actions/:action_id', async c => {
        const post = postFromPath(chat, c);
        const chosen = textField(await readRecord(c), 'selected_option');
        return c.json(runPostAction(chat, c.get('user'), post, c.req.param('action_id'), chosen));
    });

    api.get('/posts/:post_id/files/info', c => c.json(present(c, postFromPath(chat, c)).metadata?.files));
};
