import {weakMapMemoize} from 'reselect';
import {General} from '@/model/general';
import type {UserRecord} from '@/model/users/types';
import {displayUsername, indexByUsername} from '@/model/users/users';
import {collator} from '@/utils/collation';
import type {ImmutableMap, Lookup} from '@/utils/immutable_map';
import {byId, merge} from '@/utils/records';
import {isolate} from '@/utils/right_to_left';
import type {SetsById} from '@/utils/sets';
import {getUserIdFromChannelName, isDirectChannel, isGroupChannel} from './channels';
import type {ChannelRecord, ChannelView} from './types';

/* Display names of direct and group channels, which consist of the names of their members. */

export interface ChannelUsers {
    currentUserId: string;
    profiles: ImmutableMap<UserRecord>;
    /** The ids of the loaded members, by channel id. */
    profilesInChannel: SetsById;
}

export interface KnownUsers extends ChannelUsers {
    statuses: Lookup<string>;
}

/**
 * Joins the sorted names of the members, without the signed-in user: "Ann, Bob". Members whose profile is not loaded
 * are called "Someone".
 */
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
        .map(isolate)
        .join(', ');
}

const getMemberNames = weakMapMemoize(getGroupDisplayNameFromUserIds);

/**
 * Returns the ids of a group channel's members. Until they are loaded, their usernames come from the stored display name.
 * Undefined if one of them is unknown.
 */
export function getGroupMemberIds(
    {profiles, profilesInChannel}: ChannelUsers,
    channel: ChannelRecord,
): Iterable<string> | undefined {
    const members = profilesInChannel[channel.id];
    if (members?.size) {
        return members;
    }
    const usersByUsername = indexByUsername(profiles);
    const users = channel.display_name.split(', ').map(username => usersByUsername[username]);
    return users.every(user => user !== undefined) ? users.map(byId) : undefined;
}

/** Returns a channel's display name. Empty for a direct channel with an unknown user. */
export function getNameInLists(users: ChannelUsers, teammateNameDisplay: string, channel: ChannelRecord): string {
    if (isDirectChannel(channel)) {
        const teammate = users.profiles.get(getUserIdFromChannelName(users.currentUserId, channel.name));
        return displayUsername(teammate, teammateNameDisplay, false);
    }
    const memberIds = isGroupChannel(channel) && getGroupMemberIds(users, channel);
    return memberIds
        ? getMemberNames(memberIds, users.profiles, users.currentUserId, teammateNameDisplay)
        : channel.display_name;
}

/** Returns a function that adds fields to a copy of a channel. It returns the same copy while the fields are equal. */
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

/**
 * Returns a copy of a direct or group channel with its name from `getNameInLists` and, if it is a direct one, with the
 * teammate's id and status, which is "offline" until it is loaded. Returns a channel of a team unchanged.
 */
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

/**
 * Returns a copy of a direct or group channel with its display name only, so that a teammate's status doesn't change
 * the result. An unknown teammate is called "Someone". Channels of a team, and group channels without loaded members,
 * are returned unchanged.
 */
export function completeDirectChannelDisplayName(
    {currentUserId, profiles, profilesInChannel}: ChannelUsers,
    teammateNameDisplay: string,
    channel: ChannelRecord,
): ChannelView {
    if (isDirectChannel(channel)) {
        const teammate = profiles.get(getUserIdFromChannelName(currentUserId, channel.name));
        return withDisplayName(channel, {display_name: displayUsername(teammate, teammateNameDisplay)});
    }
    const memberIds = profilesInChannel[channel.id];
    return isGroupChannel(channel) && memberIds?.size
        ? withDisplayName(channel, {
              display_name: getMemberNames(memberIds, profiles, currentUserId, teammateNameDisplay),
          })
        : channel;
}
