/*
 * Finds or creates the channels that belong to no team, for two users or a small group. Both
 * functions build the channel's name from the sorted user ids and look it up before they store
 * anything, so the same people get the same channel whoever asks. A new channel is stored first
 * and then gets its members one by one; one that is found is returned as it is.
 */
import {createHash} from 'node:crypto';
import type {ChannelRecord} from '@/model/channels/types';
import {General} from '@/model/general';
import type {Chat} from '../../chat';
import type {UserRow} from '../../db';
import {ApiError} from '../../errors';
import {addMember} from './channel_members';
import {storeChannel} from './channels';

const findConversation = ({db}: Chat, name: string): ChannelRecord | undefined =>
    [...db.channels.values()].find(channel => channel.team_id === '' && channel.name === name);

/** Returns the direct channel of two users, creating it on first use. */
export function createDirectChannel(chat: Chat, user: UserRow, other: UserRow): ChannelRecord {
    // Sorted, so that users with the ids b and a get a__b whoever of them starts.
    const name = [user.id, other.id].sort().join('__');
    const earlier = findConversation(chat, name);
    if (earlier) {
        return earlier;
    }
    const channel = storeChannel(chat, user, {type: General.DM_CHANNEL, name});
    // When both arguments are the same row, the set adds that member only once.
    for (const member of new Set([user, other])) {
        addMember(chat, member, channel);
    }
    chat.hub.publish('direct_added', {}, {channel_id: channel.id});
    return channel;
}

/**
 * Returns the group channel with exactly these members, creating it on first use. Sends no event about it. Throws
 * unless there are 3 to 8 members.
 */
export function createGroupChannel(chat: Chat, user: UserRow, others: UserRow[]): ChannelRecord {
    // Repeated rows count once: a user with the others [b, b] makes 2 members, which is too few.
    const members = [...new Set([user, ...others])];
    if (members.length < General.MIN_USERS_IN_GM || members.length > General.MAX_USERS_IN_GM) {
        throw new ApiError(
            400,
            'api.channel.create_group.bad_size.app_error',
            'Group message channels must contain at least 3 and no more than 8 users.',
        );
    }
    const ids = members.map(({id}) => id).sort();
    const name = createHash('sha1').update(ids.join('')).digest('hex');
    const earlier = findConversation(chat, name);
    if (earlier) {
        return earlier;
    }
    const usernames = members.map(({username}) => username).sort();
    const channel = storeChannel(chat, user, {type: General.GM_CHANNEL, name, display_name: usernames.join(', ')});
    for (const member of members) {
        addMember(chat, member, channel);
    }
    return channel;
}
