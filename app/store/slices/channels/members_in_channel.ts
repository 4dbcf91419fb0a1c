import type {ChannelMemberRecord} from '@/model/channels/types';
import type {ById} from '@/utils/records';
import {drop, groupBy, mapValues, merge, put, putAll} from '@/utils/records';
import {slice} from '../../slice';

type Channels = ById<ById<ChannelMemberRecord>>;

interface ReceivedMembers {
    data: ChannelMemberRecord[];
    remove?: string[];
    currentUserId?: string;
}

/** Copies the map once for all members: the memberships of a whole team arrive together. */
function store(channels: Channels, list: ChannelMemberRecord[]): Channels {
    const received = [...groupBy(list, ({channel_id}) => channel_id)].map(([id, members]) => [
        id,
        putAll(channels[id] ?? {}, members, ({user_id}) => user_id),
    ]);
    return merge(channels, Object.fromEntries(received));
}

/** Stores the received members, and removes the user from the channels in `remove` that were not received again. */
function replaceOwn(channels: Channels, {data, remove = [], currentUserId = ''}: ReceivedMembers): Channels {
    const received = new Set(data.filter(member => member.user_id === currentUserId).map(member => member.channel_id));
    const left = new Set(remove.filter(id => !received.has(id)));
    const kept = mapValues(channels, (members, id) => (left.has(id) ? drop(members, currentUserId) : members));
    return store(kept, data);
}

const removeOne = (
    channels: Channels,
    {data: {id, user_id = ''}}: {data: {id: string; user_id?: string}},
): Channels => {
    const members = channels[id];
    return members ? put(channels, id, drop(members, user_id)) : channels;
};

/** The loaded memberships by channel id and user id. A received list of the user's own channels can also remove some. */
export const membersInChannel = slice<Channels>(
    {},
    {
        RECEIVED_MY_CHANNEL_MEMBER: (channels, {data}) => store(channels, [data]),
        RECEIVED_CHANNEL_MEMBER: (channels, {data}) => store(channels, [data]),
        RECEIVED_MY_CHANNEL_MEMBERS: replaceOwn,
        RECEIVED_CHANNEL_MEMBERS: replaceOwn,
        PROFILE_NO_LONGER_VISIBLE: (channels, {data}) => mapValues(channels, members => drop(members, data.user_id)),
        LEAVE_CHANNEL: removeOne,
        REMOVE_MEMBER_FROM_CHANNEL: removeOne,
        RECEIVED_PROFILE_NOT_IN_CHANNEL: removeOne,
    },
);
