import {General} from '@/model/general';
import {getPreferenceKey, type PreferenceRecord, Preferences} from '@/model/settings/preferences';
import {Users} from '@/model/users/constants';
import type {UserNotifyProps} from '@/model/users/types';
import {foldName} from '@/utils/fold_case';
import type {ById} from '@/utils/records';
import type {ChannelMemberRecord, ChannelNotifyProps, ChannelRecord, ChannelType} from './types';

type Channel = ChannelRecord;

const isOfType = (type: ChannelType) => (channel: Pick<Channel, 'type'>) => channel.type === type;

export const isDirectChannel = isOfType(General.DM_CHANNEL);
export const isGroupChannel = isOfType(General.GM_CHANNEL);
export const isOpenChannel = isOfType(General.OPEN_CHANNEL);
export const isPrivateChannel = isOfType(General.PRIVATE_CHANNEL);

/** Whether the channel is a direct or group channel, which belongs to no team. */
export const isConversation = (channel: Pick<Channel, 'type'>): boolean =>
    isDirectChannel(channel) || isGroupChannel(channel);

export const isArchivedChannel = (channel: Pick<Channel, 'delete_at'>): boolean => channel.delete_at > 0;

/** Whether the channel is the default one of its team. All team members except guests join that automatically. */
export const isDefault = (channel: Pick<Channel, 'name'>): boolean => channel.name === General.DEFAULT_CHANNEL;

export const isFavoriteChannel = (preferences: ById<PreferenceRecord>, channelId: string): boolean =>
    preferences[getPreferenceKey(Preferences.CATEGORY_FAVORITE_CHANNEL, channelId)]?.value === 'true';

/** Joins both ids, the smaller one first, so that both users get the same name. */
export const getDirectChannelName = (userId: string, otherUserId: string): string =>
    [userId, otherUserId].sort().join('__');

/** Returns the other user of a direct channel, or the user's own id in the channel with oneself. */
export function getUserIdFromChannelName(userId: string, channelName: string): string {
    const [first = '', second = ''] = channelName.split('__');
    return first === userId ? second : first;
}

/** Finds a channel by its name in URLs. If several teams have one of that name, returns the first. */
export const getChannelByName = (channels: ById<Channel>, name: string): Channel | undefined =>
    Object.values(channels).find(channel => channel.name === name);

/** Returns the stored channels with these ids, and skips unknown ids. */
export function findChannels(channels: ById<Channel>, ids: Iterable<string>): Channel[] {
    const found: Channel[] = [];
    for (const id of ids) {
        const channel = channels[id];
        if (channel) {
            found.push(channel);
        }
    }
    return found;
}

/** Finds channels by the beginning of their display name, or of their name in URLs. */
export function filterChannelsMatchingTerm<T extends Channel>(
    channels: ReadonlyArray<T | null | undefined>,
    term: string,
): T[] {
    const prefix = foldName(term);
    return channels.flatMap(channel =>
        channel && [channel.name, channel.display_name].some(text => text && foldName(text).startsWith(prefix))
            ? channel
            : [],
    );
}

/** Whether the user has muted the channel, so that only mentions make it unread. False without a membership. */
export const isChannelMuted = (member?: ChannelMemberRecord | null): boolean =>
    member?.notify_props?.mark_unread === General.MENTION;

const COMPARED_PROPS = ['desktop', 'email', 'mark_unread', 'push', 'push_threads', 'ignore_channel_mentions'] as const;

/** Whether the settings are the same, except for `desktop_threads`, which is not compared. */
export const compareNotifyProps = (a: ChannelNotifyProps, b: ChannelNotifyProps): boolean =>
    COMPARED_PROPS.every(prop => a[prop] === b[prop]);

/** Whether "@channel" and the like don't notify the user. The setting of the channel overrides that of the user. */
export function areChannelMentionsIgnored(channelProps?: ChannelNotifyProps, userProps?: UserNotifyProps): boolean {
    const chosen = channelProps?.ignore_channel_mentions;
    return chosen && chosen !== Users.IGNORE_CHANNEL_MENTIONS_DEFAULT
        ? chosen !== Users.IGNORE_CHANNEL_MENTIONS_OFF
        : userProps?.channel === 'false';
}
