import type {ChannelRecord} from '@/model/channels/types';
import {General} from '@/model/general';
import {Posts} from '@/model/posts/constants';
import type {PostProps, PostRecord} from '@/model/posts/types';
import {notifyOfPost} from '../../../push/notify';
import type {Chat} from '../../chat';
import {type FileRow, getInnerMap, type UserRow} from '../../db';
import {ApiError} from '../../errors';
import {getChannel} from '../channels/channel_access';
import {countPost, setReadUntil} from '../channels/reading';
import {getFilesForPost} from '../files';
import {hasPermission} from '../permissions';
import {hasCollapsedThreads} from '../threads/collapsed_threads';
import {getReplies} from '../threads/replies';
import {publishThread, updateFollowers} from '../threads/threads';
import {findMentions, mentionsEveryone} from './mentions';
import {findChannelNames, findHashtags} from './message_text';
import {publishNewPost, publishPost} from './post_events';
import {promptToAdd} from './prompt_to_add';

export interface NewPost {
    channel_id: string;
    message: string;
    root_id?: string;
    type?: string;
    props?: PostProps;
    file_ids?: string[];
    /** The id that the user's device gave to the draft. */
    pending_post_id?: string;
}

const DEFAULT_MAX_LENGTH = 16383;

function assertMessageLength({db}: Chat, message: string): void {
    if (message.length > (Number(db.config.MaxPostSize) || DEFAULT_MAX_LENGTH)) {
        throw new ApiError(400, 'model.post.is_valid.msg.app_error', 'The message is too long.');
    }
}

function getWritableChannel(chat: Chat, channelId: string): ChannelRecord {
    const channel = getChannel(chat, channelId);
    if (channel.delete_at) {
        throw new ApiError(
            400,
            'api.post.create_post.can_not_post_to_deleted.error',
            'Can not post to deleted channel.',
        );
    }
    return channel;
}

function getRootPost({db}: Chat, rootId: string, channel: ChannelRecord): PostRecord | undefined {
    const root = db.posts.get(rootId);
    if (rootId !== '' && (!root || root.delete_at || root.root_id || root.channel_id !== channel.id)) {
        throw new ApiError(400, 'api.post.create_post.root_id.app_error', 'Invalid RootId parameter.');
    }
    return root;
}

/**
 * Adds the props that are derived from a message: the names of linked channels, and whether "@all" must not be
 * highlighted.
 */
function getPostProps(
    chat: Chat,
    author: UserRow,
    channel: ChannelRecord,
    message: string,
    given: PostProps,
): PostProps {
    const {channel_mentions, mentionHighlightDisabled, ...props} = given;
    const names = new Set(findChannelNames(message));
    const linkedChannels = [...chat.db.channels.values()].filter(
        ({team_id, type, name}) => team_id === channel.team_id && type === 'O' && names.has(name),
    );
    const canMentionEveryone = hasPermission(chat, author, 'use_channel_mentions', {channelId: channel.id});
    return {
        ...props,
        ...(linkedChannels.length > 0 && {
            channel_mentions: Object.fromEntries(linkedChannels.map(({name, display_name}) => [name, {display_name}])),
        }),
        ...(!canMentionEveryone && mentionsEveryone(message) && {mentionHighlightDisabled: true}),
    };
}

function appendTo(lists: Map<string, PostRecord[]>, key: string, post: PostRecord): void {
    const list = lists.get(key);
    if (list) {
        list.push(post);
    } else {
        lists.set(key, [post]);
    }
}

function storePost({db}: Chat, post: PostRecord, files: readonly FileRow[]): void {
    db.posts.set(post.id, post);
    appendTo(db.channelPosts, post.channel_id, post);
    if (post.root_id) {
        appendTo(db.replies, post.root_id, post);
    }
    for (const file of files) {
        file.post_id = post.id;
    }
}

/** Answers a direct message to a user who has automatic replies on. */
function replyAutomatically(chat: Chat, channel: ChannelRecord, {user_id, root_id}: PostRecord): void {
    const {channelMembers, users} = chat.db;
    const memberIds = channel.type === General.DM_CHANNEL ? [...(channelMembers.get(channel.id)?.keys() ?? [])] : [];
    const receiver = users.get(memberIds.find(id => id !== user_id) ?? '');
    const {auto_responder_active, auto_responder_message: message} = receiver?.notify_props ?? {};
    if (receiver && auto_responder_active === 'true' && message) {
        createPost(chat, receiver, {channel_id: channel.id, root_id, message, type: Posts.SYSTEM_AUTO_RESPONDER});
    }
}

/**
 * Creates a post with its mentions, unread counts, events and notifications. A user's own message also marks the
 * channel as read for that user, who may get an automatic reply, or be asked to add mentioned users to the channel. When
 * a device sends a draft again because it missed the answer, this returns the existing post. Doesn't check permissions.
 */
export function createPost(chat: Chat, user: UserRow, draft: NewPost): PostRecord {
    const {db} = chat;
    const {channel_id, message, root_id = '', type = '', pending_post_id = ''} = draft;
    const pending = getInnerMap(db.pendingPosts, user.id);
    const sent = db.posts.get(pending.get(pending_post_id) ?? '');
    if (sent) {
        return sent;
    }
    const channel = getWritableChannel(chat, channel_id);
    const root = getRootPost(chat, root_id, channel);
    assertMessageLength(chat, message);
    const files = getFilesForPost(chat, user, channel, draft.file_ids ?? []);

    const now = chat.now();
    const post: PostRecord = {
        id: chat.newId(),
        channel_id,
        root_id,
        user_id: user.id,
        create_at: now,
        update_at: now,
        edit_at: 0,
        delete_at: 0,
        type,
        message,
        props: getPostProps(chat, user, channel, message, draft.props ?? {}),
        hashtags: findHashtags(message),
        file_ids: files.map(file => file.id),
        is_pinned: false,
    };
    storePost(chat, post, files);
    if (pending_post_id) {
        pending.set(pending_post_id, post.id);
    }

    const {members, nonMembers} = findMentions(chat, user, channel, post);
    db.mentions.set(post.id, members);
    countPost(chat, channel, post);
    const isWrittenByUser = !type.startsWith(Posts.SYSTEM_MESSAGE_PREFIX) && post.props.from_webhook !== 'true';
    const author = db.channelMembers.get(channel_id)?.get(user.id);
    // With collapsed threads, the author of a reply has not seen the channel.
    const isReadInThread = post.root_id !== '' && hasCollapsedThreads(chat, user.id);
    if (isWrittenByUser && author && !isReadInThread) {
        setReadUntil(chat, channel, author, now);
    }

    publishNewPost(chat, channel, post, pending_post_id);
    if (root) {
        root.update_at = now;
        updateFollowers(chat, root, post);
    }
    // The author of the thread follows it from the first reply on.
    notifyOfPost(chat, channel, user, post);
    if (isWrittenByUser && nonMembers.length > 0) {
        promptToAdd(chat, user, channel, post, nonMembers);
    }
    if (isWrittenByUser) {
        replyAutomatically(chat, channel, post);
    }
    return post;
}

/** Changes a post's message and props, and sends it to the channel's members. Throws in archived channels. */
export function editPost(chat: Chat, post: PostRecord, message: string, props: PostProps = post.props): void {
    const author = chat.db.users.get(post.user_id);
    const channel = getWritableChannel(chat, post.channel_id);
    assertMessageLength(chat, message);
    const now = chat.now();
    Object.assign(post, {
        message,
        props: author ? getPostProps(chat, author, channel, message, props) : props,
        hashtags: findHashtags(message),
        edit_at: message === post.message ? post.edit_at : now,
        update_at: now,
    });
    publishPost(chat, 'post_edited', post);
}

/** Deletes a post. The replies of a root post are deleted, too. */
export function deletePost(chat: Chat, post: PostRecord): void {
    const {db} = chat;
    const now = chat.now();
    for (const deleted of [post, ...getReplies(chat, post.id)]) {
        Object.assign(deleted, {delete_at: now, update_at: now});
    }
    publishPost(chat, 'post_deleted', post);
    const root = db.posts.get(post.root_id);
    if (root) {
        root.update_at = now;
        publishThread(chat, root);
    }
}

/** Pins or unpins a post, and sends it to the channel's members. */
export function pinPost(chat: Chat, post: PostRecord, isPinned: boolean): void {
    Object.assign(post, {is_pinned: isPinned, update_at: chat.now()});
    publishPost(chat, 'post_edited', post);
}
