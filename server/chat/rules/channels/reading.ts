import type {ChannelMemberRecord, ChannelRecord, ChannelUnreadRecord} from '@/model/channels/types';
import {General} from '@/model/general';
import {Posts} from '@/model/posts/constants';
import type {PostRecord} from '@/model/posts/types';
import type {TeamUnreadRecord, UnreadFields} from '@/model/teams/types';
import {notifyOfReading} from '../../../push/notify';
import type {Chat} from '../../chat';
import type {UserRow} from '../../db';
import {hasCollapsedThreads} from '../threads/collapsed_threads';
import {readChannelThreads} from '../threads/threads';
import {getChannel, getMember} from './channel_access';

/** System messages about joining and leaving don't count as unread. */
const isCounted = ({type}: PostRecord): boolean => !Posts.IGNORE_POST_TYPES.includes(type);

const NO_COUNTS: UnreadFields = {msg_count: 0, msg_count_root: 0, mention_count: 0, mention_count_root: 0};

const addCounts = (a: UnreadFields, b: UnreadFields): UnreadFields => ({
    msg_count: a.msg_count + b.msg_count,
    msg_count_root: a.msg_count_root + b.msg_count_root,
    mention_count: a.mention_count + b.mention_count,
    mention_count_root: a.mention_count_root + b.mention_count_root,
});

/** Returns the unread counts that one post adds for a user. */
function getPostCounts({db}: Chat, post: PostRecord, userId: string): UnreadFields {
    const message = isCounted(post) ? 1 : 0;
    const mention = message && db.mentions.get(post.id)?.has(userId) ? 1 : 0;
    const isRoot = post.root_id === '';
    return {
        msg_count: message,
        msg_count_root: isRoot ? message : 0,
        mention_count: mention,
        mention_count_root: isRoot ? mention : 0,
    };
}

/**
 * Adds a new post to the channel's message counts, and to the mention counts of the mentioned members. Posts about
 * joining and leaving only change the time of the channel's last post.
 */
export function countPost(chat: Chat, channel: ChannelRecord, post: PostRecord): void {
    const {msg_count, msg_count_root} = getPostCounts(chat, post, '');
    channel.last_post_at = Math.max(channel.last_post_at, post.create_at);
    channel.total_msg_count += msg_count;
    channel.total_msg_count_root += msg_count_root;
    for (const id of chat.db.mentions.get(post.id) ?? []) {
        const member = chat.db.channelMembers.get(channel.id)?.get(id);
        if (member) {
            const {mention_count, mention_count_root} = getPostCounts(chat, post, id);
            member.mention_count += mention_count;
            member.mention_count_root += mention_count_root;
        }
    }
}

/** Marks the channel's posts up to a time as read for a member, and later ones as unread. Sends no event. */
export function setReadUntil(chat: Chat, channel: ChannelRecord, member: ChannelMemberRecord, time: number): void {
    const posts = chat.db.channelPosts.get(channel.id) ?? [];
    const unread = posts
        .slice(posts.findLastIndex(post => post.create_at <= time) + 1)
        .filter(post => !post.delete_at)
        .reduce((counts, post) => addCounts(counts, getPostCounts(chat, post, member.user_id)), NO_COUNTS);
    Object.assign(member, unread, {
        msg_count: channel.total_msg_count - unread.msg_count,
        msg_count_root: channel.total_msg_count_root - unread.msg_count_root,
        last_viewed_at: time,
        last_update_at: chat.now(),
    });
}

/**
 * Marks the whole channel as read, and removes its notifications from the user's devices. This includes its threads,
 * unless the user has collapsed threads.
 */
export function viewChannel(chat: Chat, user: UserRow, channel: ChannelRecord): void {
    setReadUntil(chat, channel, getMember(chat, channel.id, user.id), chat.now());
    if (!hasCollapsedThreads(chat, user.id)) {
        readChannelThreads(chat, user.id, channel.id);
    }
    chat.hub.publish('channel_viewed', {channel_id: channel.id}, {user_id: user.id});
    notifyOfReading(chat, user.id, channel.id);
}

/** Marks a post and all later ones in its channel as unread. The returned `msg_count` counts the posts that are read. */
export function markUnread(chat: Chat, user: UserRow, post: PostRecord): ChannelUnreadRecord {
    const channel = getChannel(chat, post.channel_id);
    const member = getMember(chat, channel.id, user.id);
    setReadUntil(chat, channel, member, post.create_at - 1);
    const {msg_count, msg_count_root, mention_count, mention_count_root, last_viewed_at} = member;
    const counts = {msg_count, msg_count_root, mention_count, mention_count_root, last_viewed_at};
    const where = {team_id: channel.team_id, channel_id: channel.id};
    chat.hub.publish('post_unread', counts, {...where, user_id: user.id});
    return {...where, ...counts};
}

/** Sums up the unread counts of the team's channels. Muted channels count only with their mentions. */
export function countTeamUnread({db}: Chat, user: UserRow, teamId: string): TeamUnreadRecord {
    const unread = [...db.channels.values()].flatMap(channel => {
        const member = db.channelMembers.get(channel.id)?.get(user.id);
        if (!member || channel.team_id !== teamId || channel.delete_at) {
            return [];
        }
        const isMuted = member.notify_props.mark_unread === General.MENTION;
        return {
            msg_count: isMuted ? 0 : channel.total_msg_count - member.msg_count,
            msg_count_root: isMuted ? 0 : channel.total_msg_count_root - member.msg_count_root,
            mention_count: member.mention_count,
            mention_count_root: member.mention_count_root,
        };
    });
    return {team_id: teamId, ...unread.reduce(addCounts, NO_COUNTS)};
}
