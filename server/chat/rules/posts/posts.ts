import type {ChannelRecord} from '@/model/channels/types';
import {Posts} from '@/model/posts/constants';
import type {PostProps, PostRecord} from '@/model/posts/types';
import {notifyOfPost} from '../../../push/notify';
import type {Chat} from '../../chat';
import {type FileRow, inner, type UserRow} from '../../db';
import {ApiError} from '../../errors';
import {getChannel} from '../channels/channel_access';
import {countPost, readUntil} from '../channels/reading';
import {takeFiles} from '../files';
import {liveReplies} from '../threads/replies';
import {followReply, publishThread} from '../threads/threads';
import {can} from '../users/permissions';
import {findMentions, namesEveryone} from './mentions';
import {channelNamesIn, hashtagsIn} from './message_text';
import {publishNewPost, publishPost} from './post_events';
import {promptToAdd} from './prompts';

export interface NewPost {
    channel_id: string;
    message: string;
    root_id?: string;
    type?: string;
    props?: PostProps;
    file_ids?: string[];
    pending_post_id?: string;
}

const DEFAULT_MAX_LENGTH = 16383;

function refuseTooLong({db}: Chat, message: string): void {
    if (message.length > (Number(db.config.MaxPostSize) || DEFAULT_MAX_LENGTH)) {
        throw new ApiError(400, 'model.post.is_valid.msg.app_error', 'The message is too long.');
    }
}

function openChannel(chat: Chat, channelId: string): ChannelRecord {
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

function findRoot({db}: Chat, rootId: string, channel: ChannelRecord): PostRecord | undefined {
    const root = db.posts.get(rootId);
    if (rootId !== '' && (!root || root.delete_at || root.root_id || root.channel_id !== channel.id)) {
        throw new ApiError(400, 'api.post.create_post.root_id.app_error', 'Invalid RootId parameter.');
    }
    return root;
}

/** What a message says besides its words, for those who cannot look it up. */
function propsOf(chat: Chat, author: UserRow, channel: ChannelRecord, message: string, given: PostProps): PostProps {
    const {channel_mentions, mentionHighlightDisabled, ...props} = given;
    const names = channelNamesIn(message);
    const named = [...chat.db.channels.values()].filter(
        ({team_id, type, name}) => team_id === channel.team_id && type === 'O' && names.includes(name),
    );
    const mayNameEveryone = can(chat, author, 'use_channel_mentions', {channelId: channel.id});
    return {
        ...props,
        ...(named.length > 0 && {
            channel_mentions: Object.fromEntries(named.map(({name, display_name}) => [name, {display_name}])),
        }),
        ...(!mayNameEveryone && namesEveryone(message) && {mentionHighlightDisabled: true}),
    };
}

function append(lists: Map<string, PostRecord[]>, key: string, post: PostRecord): void {
    const list = lists.get(key);
    if (list) {
        list.push(post);
    } else {
        lists.set(key, [post]);
    }
}

function store({db}: Chat, post: PostRecord, files: readonly FileRow[]): void {
    db.posts.set(post.id, post);
    append(db.channelPosts, post.channel_id, post);
    if (post.root_id) {
        append(db.replies, post.root_id, post);
    }
    for (const file of files) {
        file.post_id = post.id;
    }
}

/** A post that a device sends again, because it missed the answer, is not made twice. */
export function createPost(chat: Chat, user: UserRow, draft: NewPost): PostRecord {
    const {db} = chat;
    const {channel_id, message, root_id = '', type = '', pending_post_id = ''} = draft;
    const pending = inner(db.pendingPosts, user.id);
    const sent = db.posts.get(pending.get(pending_post_id) ?? '');
    if (sent) {
        return sent;
    }
    const channel = openChannel(chat, channel_id);
    const root = findRoot(chat, root_id, channel);
    refuseTooLong(chat, message);
    const files = takeFiles(chat, user, channel, draft.file_ids ?? []);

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
        props: propsOf(chat, user, channel, message, draft.props ?? {}),
        hashtags: hashtagsIn(message),
        file_ids: files.map(file => file.id),
        is_pinned: false,
    };
    store(chat, post, files);
    if (pending_post_id) {
        pending.set(pending_post_id, post.id);
    }

    const {members, outsiders} = findMentions(chat, user, channel, post);
    db.mentions.set(post.id, members);
    countPost(chat, channel, post);
    const isOwnWord = !type.startsWith(Posts.SYSTEM_MESSAGE_PREFIX) && post.props.from_webhook !== 'true';
    const author = db.channelMembers.get(channel_id)?.get(user.id);
    if (isOwnWord && author) {
        readUntil(chat, channel, author, now);
    }

    publishNewPost(chat, channel, post, pending_post_id);
    notifyOfPost(chat, channel, user, post);
    if (root) {
        root.update_at = now;
        followReply(chat, root, post);
    }
    if (isOwnWord && outsiders.length > 0) {
        promptToAdd(chat, user, channel, post, outsiders);
    }
    return post;
}

export function editPost(chat: Chat, post: PostRecord, message: string, props: PostProps = post.props): void {
    const author = chat.db.users.get(post.user_id);
    const channel = openChannel(chat, post.channel_id);
    refuseTooLong(chat, message);
    const now = chat.now();
    Object.assign(post, {
        message,
        props: author ? propsOf(chat, author, channel, message, props) : props,
        hashtags: hashtagsIn(message),
        edit_at: message === post.message ? post.edit_at : now,
        update_at: now,
    });
    publishPost(chat, 'post_edited', post);
}

/** A root takes its replies with it. */
export function deletePost(chat: Chat, post: PostRecord): void {
    const {db} = chat;
    const now = chat.now();
    for (const gone of [post, ...liveReplies(chat, post.id)]) {
        Object.assign(gone, {delete_at: now, update_at: now});
    }
    publishPost(chat, 'post_deleted', post);
    const root = db.posts.get(post.root_id);
    if (root) {
        root.update_at = now;
        publishThread(chat, root);
    }
}

export function pinPost(chat: Chat, post: PostRecord, isPinned: boolean): void {
    Object.assign(post, {is_pinned: isPinned, update_at: chat.now()});
    publishPost(chat, 'post_edited', post);
}
