import type {ChannelRecord} from '@/model/channels/types';
import {General} from '@/model/general';
import {readAttachments} from '@/model/posts/attachments';
import {Posts} from '@/model/posts/constants';
import {isFromWebhook} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import type {Chat} from '../chat/chat';
import type {SessionRow, UserRow} from '../chat/db';
import {hasCollapsedThreads} from '../chat/rules/threads/collapsed_threads';
import {getThreadMembership} from '../chat/rules/threads/replies';
import {findSession} from '../chat/rules/users/sessions';
import {getStatus} from '../chat/rules/users/statuses';
import {mustShowEveryPush, type PushPayload} from './push';
import {wantsPush} from './wants_push';

/** Matches the part of a message that a notification shows. Push services refuse more than 4096 bytes. */
const PREVIEW = /^.{0,500}/su;

async function send(chat: Chat, session: SessionRow, payload: PushPayload): Promise<void> {
    const isShown = payload.type === 'message' && !chat.hub.isInForeground(session.id);
    if (!isShown && mustShowEveryPush(session.device_id)) {
        return;
    }
    if (!(await chat.push.send(session.device_id, payload))) {
        session.device_id = '';
    }
}

/** Returns the sessions that get push messages. On a device whose session has expired, nobody is signed in. */
const sessionsWithDevice = (chat: Chat): SessionRow[] =>
    chat.db.config.SendPushNotifications === 'true'
        ? [...chat.db.sessions.values()].filter(({device_id, token}) => device_id && findSession(chat, token))
        : [];

function isNotified(chat: Chat, channel: ChannelRecord, post: PostRecord, userId: string): boolean {
    const {db} = chat;
    const user = db.users.get(userId);
    const member = db.channelMembers.get(channel.id)?.get(userId);
    const isInThread = post.root_id !== '' && hasCollapsedThreads(chat, userId);
    const isInFollowedThread = isInThread && getThreadMembership(chat, userId, post.root_id)?.following === true;
    return (
        user !== undefined &&
        member !== undefined &&
        // Other threads never count as unread, so no reading would remove their notifications.
        (!isInThread || isInFollowedThread) &&
        wantsPush({
            user: user.notify_props ?? {},
            channel: member.notify_props,
            status: getStatus(chat, userId).status,
            isMentioned: db.mentions.get(post.id)?.has(userId) ?? false,
            isInFollowedThread,
        })
    );
}

/** Returns the beginning of what a post says. Alerts are often only cards. */
function getPreview({message, props}: PostRecord): string {
    const cards = readAttachments(props.attachments).flatMap(({pretext, title, text}) => [pretext, title, text]);
    const [preview = ''] = PREVIEW.exec([message, ...cards].find(Boolean) ?? '') ?? [];
    return preview;
}

function payloadOf(chat: Chat, channel: ChannelRecord, author: UserRow, post: PostRecord, userId: string): PushPayload {
    const {db} = chat;
    const {override_username, from_webhook, use_user_icon, override_icon_url} = post.props;
    const sender = String(override_username ?? author.username);
    const withoutText = post.type === 'custom_calls' ? 'started a call.' : 'wrote a message.';
    const text = getPreview(post) || (post.file_ids?.length ? 'attached a file.' : withoutText);
    const given = {from_webhook, use_user_icon, override_icon_url};
    return {
        type: 'message',
        post_id: post.id,
        channel_id: channel.id,
        team_id: channel.team_id,
        ...(post.root_id && {root_id: post.root_id}),
        channel_name: channel.type === General.DM_CHANNEL ? `@${sender}` : channel.display_name,
        sender_id: author.id,
        sender_name: sender,
        is_crt_enabled: String(hasCollapsedThreads(chat, userId)),
        message: channel.type === General.DM_CHANNEL ? text : `${sender}: ${text}`,
        server_url: db.config.SiteURL ?? '',
        ...Object.fromEntries(Object.entries(given).flatMap(([name, value]) => (value ? [[name, String(value)]] : []))),
    };
}

/** Sends push notifications of a new post to the users whose settings ask for one. Skips system messages. */
export function notifyOfPost(chat: Chat, channel: ChannelRecord, author: UserRow, post: PostRecord): void {
    if (post.type.startsWith(Posts.SYSTEM_MESSAGE_PREFIX)) {
        return;
    }
    for (const session of sessionsWithDevice(chat)) {
        const isOwn = session.user_id === author.id && !isFromWebhook(post);
        if (!isOwn && isNotified(chat, channel, post, session.user_id)) {
            const isInThread = post.root_id !== '' && hasCollapsedThreads(chat, session.user_id);
            session.notifiedIds.add(isInThread ? post.root_id : channel.id);
            send(chat, session, payloadOf(chat, channel, author, post, session.user_id));
        }
    }
}

/**
 * Removes the notifications of a channel, or of one collapsed thread in it, from the user's devices, after the user has
 * read it on one of them. Apple's devices keep them, because they allow no push message without a notification.
 */
export function notifyOfReading(chat: Chat, userId: string, channelId: string, rootId = ''): void {
    for (const session of sessionsWithDevice(chat)) {
        if (session.user_id === userId && session.notifiedIds.delete(rootId || channelId)) {
            send(chat, session, {type: 'clear', channel_id: channelId, ...(rootId && {root_id: rootId})});
        }
    }
}

/** Tells a device by push message that its session has ended on the server. Apple's devices get no such message. */
export function notifyOfEndedSession(chat: Chat, session: SessionRow): void {
    if (session.device_id) {
        send(chat, session, {type: 'session'});
    }
}
