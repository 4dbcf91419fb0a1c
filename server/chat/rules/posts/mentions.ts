import type {ChannelMemberRecord, ChannelRecord} from '@/model/channels/types';
import {General} from '@/model/general';
import type {GroupRecord} from '@/model/groups';
import {readAttachments} from '@/model/posts/attachments';
import {isFromWebhook} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import {Users} from '@/model/users/constants';
import {foldCase} from '@/utils/fold_case';
import type {Chat} from '../../chat';
import type {UserRow} from '../../db';
import {hasPermission} from '../permissions';
import {hasCollapsedThreads} from '../threads/collapsed_threads';
import {canSeeUser} from '../users/find_users';
import {findWords, isUnspaced} from './message_text';

export interface Mentions {
    /** The ids of the members for whom the post counts as a mention. */
    members: ReadonlySet<string>;
    /** The members of the team whose username is mentioned, but who are not in the channel. For guests, only known ones. */
    nonMembers: UserRow[];
}

const getMentionKeys = ({notify_props}: UserRow): string[] =>
    foldCase(notify_props?.mention_keys ?? '')
        .split(',')
        .map(key => key.trim())
        .filter(key => key !== '');

/** Whether "@channel", "@all" and "@here" don't notify the user. The setting for the channel overrides the general one. */
function ignoresChannelMentions({notify_props}: UserRow, member: ChannelMemberRecord): boolean {
    const setting = member.notify_props.ignore_channel_mentions || Users.IGNORE_CHANNEL_MENTIONS_DEFAULT;
    return setting === Users.IGNORE_CHANNEL_MENTIONS_DEFAULT
        ? notify_props?.channel === 'false'
        : setting === Users.IGNORE_CHANNEL_MENTIONS_ON;
}

/** Whether the user's "comments" setting asks for notifications of replies in this thread. */
function wantsReplies({db}: Chat, {id, notify_props}: UserRow, rootId: string): boolean {
    const isAuthor = db.posts.get(rootId)?.user_id === id;
    const isParticipant = isAuthor || db.replies.get(rootId)?.some(reply => reply.user_id === id && !reply.delete_at);
    return (
        (notify_props?.comments === 'any' && isParticipant === true) || (notify_props?.comments === 'root' && isAuthor)
    );
}

const hasKeyword = (words: ReadonlySet<string>, keyword: string): boolean =>
    words.has(keyword) || (isUnspaced(keyword) && [...words].some(word => word.includes(keyword)));

/** Returns everything in a post that can mention somebody: the texts in which the app highlights mentions. */
export function getMentionText({message, props}: PostRecord): string {
    const cards = readAttachments(props.attachments).flatMap(({pretext, text, fields}) => [
        pretext,
        text,
        ...fields.map(({value}) => value),
    ]);
    return [message, ...cards].join('\n');
}

/** Whether a message contains "@channel", "@all" or "@here". */
export const mentionsEveryone = (message: string): boolean => {
    const words = findWords(message.toLowerCase());
    return General.SPECIAL_MENTIONS.some(name => words.has(`@${name}`));
};

/**
 * Finds the members for whom a new post counts as a mention, and the mentioned users who are not members. In direct channels,
 * every post counts. Keywords, "@all" and replies in a member's threads count as the member's settings say.
 */
export function findMentions(chat: Chat, author: UserRow, channel: ChannelRecord, post: PostRecord): Mentions {
    const {db} = chat;
    const text = getMentionText(post);
    const originalWords = findWords(text);
    const words = findWords(foldCase(text));
    const isMentioned = (name: string) => words.has(`@${name.toLowerCase()}`);
    const scope = {channelId: channel.id};
    const canMentionAll = hasPermission(chat, author, 'use_channel_mentions', scope);
    const mentionsAll = canMentionAll && (isMentioned('channel') || isMentioned('all'));
    const mentionsOnline = canMentionAll && isMentioned('here');
    const isGroupMentioned = (group: GroupRecord) =>
        group.allow_reference && group.delete_at === 0 && isMentioned(group.name);
    const groups = hasPermission(chat, author, 'use_group_mentions', scope)
        ? [...db.groups.values()].filter(isGroupMentioned)
        : [];

    const rules: Array<(user: UserRow, member: ChannelMemberRecord) => boolean> = [
        () => channel.type === General.DM_CHANNEL,
        ({username}) => isMentioned(username),
        user => getMentionKeys(user).some(key => hasKeyword(words, key)),
        ({first_name, notify_props}) => notify_props?.first_name === 'true' && hasKeyword(originalWords, first_name),
        (user, member) => mentionsAll && !ignoresChannelMentions(user, member),
        (user, member) =>
            mentionsOnline && db.statuses.get(user.id)?.status === 'online' && !ignoresChannelMentions(user, member),
        ({id}) => groups.some(group => db.groupMembers.get(group.id)?.has(id)),
        user => post.root_id !== '' && !hasCollapsedThreads(chat, user.id) && wantsReplies(chat, user, post.root_id),
    ];

    const channelMembers = db.channelMembers.get(channel.id) ?? new Map<string, ChannelMemberRecord>();
    const members = new Set<string>();
    for (const [id, member] of channelMembers) {
        const user = db.users.get(id);
        if (
            user &&
            !user.delete_at &&
            (id !== author.id || isFromWebhook(post)) &&
            rules.some(applies => applies(user, member))
        ) {
            members.add(id);
        }
    }
    const team = db.teamMembers.get(channel.team_id);
    const canSee = canSeeUser(chat, author);
    const nonMembers = [...(team?.keys() ?? [])].flatMap(id => {
        const user = channelMembers.has(id) ? undefined : db.users.get(id);
        return user && !user.delete_at && isMentioned(user.username) && canSee(user) ? [user] : [];
    });
    return {members, nonMembers};
}
