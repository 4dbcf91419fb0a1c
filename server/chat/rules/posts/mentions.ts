import type {ChannelMemberRecord, ChannelRecord} from '@/model/channels/types';
import {General} from '@/model/general';
import type {GroupRecord} from '@/model/groups';
import type {PostRecord} from '@/model/posts/types';
import {Users} from '@/model/users/constants';
import type {Chat} from '../../chat';
import type {UserRow} from '../../db';
import {collapsesThreads} from '../threads/collapsed_threads';
import {can} from '../users/permissions';
import {wordsIn} from './message_text';

export interface Mentions {
    /** The ids of the members whom the post notifies. */
    members: ReadonlySet<string>;
    /** Users who are named but are not in the channel. */
    outsiders: UserRow[];
}

const keysOf = ({notify_props}: UserRow): string[] =>
    (notify_props?.mention_keys ?? '')
        .toLowerCase()
        .split(',')
        .map(key => key.trim())
        .filter(key => key !== '');

/** A channel's own setting holds over the user's general one. */
function ignoresChannelMentions({notify_props}: UserRow, member: ChannelMemberRecord): boolean {
    const setting = member.notify_props.ignore_channel_mentions || Users.IGNORE_CHANNEL_MENTIONS_DEFAULT;
    return setting === Users.IGNORE_CHANNEL_MENTIONS_DEFAULT
        ? notify_props?.channel === 'false'
        : setting === Users.IGNORE_CHANNEL_MENTIONS_ON;
}

/** Whether the user's "comments" setting wants to hear of replies in this thread. */
function wantsReplies({db}: Chat, {id, notify_props}: UserRow, rootId: string): boolean {
    const started = db.posts.get(rootId)?.user_id === id;
    const takesPart = started || db.replies.get(rootId)?.some(reply => reply.user_id === id && !reply.delete_at);
    return (notify_props?.comments === 'any' && takesPart === true) || (notify_props?.comments === 'root' && started);
}

export const namesEveryone = (message: string): boolean => {
    const words = wordsIn(message.toLowerCase());
    return General.SPECIAL_MENTIONS.some(name => words.has(`@${name}`));
};

/** Whom a new post of the author's is meant for. */
export function findMentions(chat: Chat, author: UserRow, channel: ChannelRecord, post: PostRecord): Mentions {
    const {db} = chat;
    const written = wordsIn(post.message);
    const words = wordsIn(post.message.toLowerCase());
    const names = (name: string) => words.has(`@${name.toLowerCase()}`);
    const where = {channelId: channel.id};
    const mayNameAll = can(chat, author, 'use_channel_mentions', where);
    const namesAll = mayNameAll && (names('channel') || names('all'));
    const namesPresent = mayNameAll && names('here');
    const isNamed = (group: GroupRecord) => group.allow_reference && group.delete_at === 0 && names(group.name);
    const groups = can(chat, author, 'use_group_mentions', where) ? [...db.groups.values()].filter(isNamed) : [];

    const reasons: Array<(user: UserRow, member: ChannelMemberRecord) => boolean> = [
        () => channel.type === General.DM_CHANNEL,
        ({username}) => names(username),
        user => keysOf(user).some(key => words.has(key)),
        ({first_name, notify_props}) => notify_props?.first_name === 'true' && written.has(first_name),
        (user, member) => namesAll && !ignoresChannelMentions(user, member),
        (user, member) =>
            namesPresent && db.statuses.get(user.id)?.status === 'online' && !ignoresChannelMentions(user, member),
        ({id}) => groups.some(group => db.groupMembers.get(group.id)?.has(id)),
        user => post.root_id !== '' && !collapsesThreads(chat, user.id) && wantsReplies(chat, user, post.root_id),
    ];

    const speaksForItself = post.props.from_webhook === 'true';
    const present = db.channelMembers.get(channel.id) ?? new Map<string, ChannelMemberRecord>();
    const members = new Set<string>();
    for (const [id, member] of present) {
        const user = db.users.get(id);
        if (
            user &&
            !user.delete_at &&
            (id !== author.id || speaksForItself) &&
            reasons.some(holds => holds(user, member))
        ) {
            members.add(id);
        }
    }
    const team = db.teamMembers.get(channel.team_id);
    const outsiders = [...(team?.keys() ?? [])].flatMap(id => {
        const user = present.has(id) ? undefined : db.users.get(id);
        return user && !user.delete_at && names(user.username) ? [user] : [];
    });
    return {members, outsiders};
}
