import {weakMapMemoize} from 'reselect';
import {General} from '@/model/general';
import type {UserRecord} from '@/model/users/types';
import {displayUsername, indexByUsername} from '@/model/users/users';
import {collator} from '@/utils/collation';
import {byId, merge} from '@/utils/records';
import type {SetsById} from '@/utils/sets';
import type {Lookup, Table} from '@/utils/table';
import {getUserIdFromChannelName, isDirectChannel, isGroupChannel} from './channels';
import type {ChannelRecord, ChannelView} from './types';

/* Direct and group channels are called by their members, so their names are made here. */

export interface KnownUsers {
    currentUserId: string;
    profiles: Table<UserRecord>;
    statuses: Lookup<string>;
    profilesInChannel: SetsById;
}

export function getGroupDisplayNameFromUserIds(
    userIds: Iterable<string>,
    profiles: Lookup<UserRecord>,
    currentUserId: string,
    teammateNameDisplay: string,
): string {
    const locale = profiles.get(currentUserId)?.locale ?? General.DEFAULT_LOCALE;
    return [...userIds]
        .filter(id => id !== currentUserId)
        .map(id => displayUsername(profiles.get(id), teammateNameDisplay))
        .sort(collator(locale).compare)
        .join(', ');
}

const nameOfMembers = weakMapMemoize(getGroupDisplayNameFromUserIds);

/** Until the members are loaded, the stored name tells their usernames. */
function getGroupDisplayName(
    {currentUserId, profiles, profilesInChannel}: Omit<KnownUsers, 'statuses'>,
    teammateNameDisplay: string,
    channel: ChannelRecord,
): string {
    const members = profilesInChannel[channel.id];
    if (members?.size) {
        return nameOfMembers(members, profiles, currentUserId, teammateNameDisplay);
    }
    const usersByUsername = indexByUsername(profiles);
    const users = channel.display_name.split(', ').map(username => usersByUsername[username]);
    return users.every(user => user !== undefined)
        ? getGroupDisplayNameFromUserIds(users.map(byId), profiles, currentUserId, teammateNameDisplay)
        : channel.display_name;
}

/** What lists call the channel. A user who is not known has no name. */
export function getNameInLists(
    users: Omit<KnownUsers, 'statuses'>,
    teammateNameDisplay: string,
    channel: ChannelRecord,
): string {
    if (isDirectChannel(channel)) {
        const teammate = users.profiles.get(getUserIdFromChannelName(users.currentUserId, channel.name));
        return displayUsername(teammate, teammateNameDisplay, false);
    }
    return isGroupChannel(channel) ? getGroupDisplayName(users, teammateNameDisplay, channel) : channel.display_name;
}

/** Lays fields over channels. A channel's copy stays the same object as long as the fields say the same. */
function makeCopier() {
    const copies = new WeakMap<ChannelRecord, ChannelView>();
    return (channel: ChannelRecord, fields: Partial<ChannelView>): ChannelView => {
        const copy = merge(copies.get(channel) ?? channel, fields);
        copies.set(channel, copy);
        return copy;
    };
}

const withInfo = makeCopier();
const withDisplayName = makeCopier();

/** The channel with its name, and a direct channel's teammate and status. */
export function completeDirectChannelInfo(
    users: KnownUsers,
    teammateNameDisplay: string,
    channel: ChannelRecord,
): ChannelView {
    const display_name = getNameInLists(users, teammateNameDisplay, channel);
    if (isDirectChannel(channel)) {
        const teammateId = getUserIdFromChannelName(users.currentUserId, channel.name);
        return withInfo(channel, {
            display_name,
            teammate_id: teammateId,
            status: users.statuses.get(teammateId) ?? General.OFFLINE,
        });
    }
    return isGroupChannel(channel) ? withInfo(channel, {display_name}) : channel;
}

/** The channel with its name alone, which does not change with a teammate's status. */
export function completeDirectChannelDisplayName(
    currentUserId: string,
    profiles: Lookup<UserRecord>,
    memberIds: Set<string> | undefined,
    teammateNameDisplay: string,
    channel: ChannelRecord,
): ChannelView {
    if (isDirectChannel(channel)) {
        const teammate = profiles.get(getUserIdFromChannelName(currentUserId, channel.name));
        return withDisplayName(channel, {display_name: displayUsername(teammate, teammateNameDisplay)});
    }
    return isGroupChannel(channel) && memberIds?.size
        ? withDisplayName(channel, {
              display_name: nameOfMembers(memberIds, profiles, currentUserId, teammateNameDisplay),
          })
        : channel;
}
