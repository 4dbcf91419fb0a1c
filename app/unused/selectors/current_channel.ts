import {isArchivedChannel, isDefault, isFavoriteChannel} from '@/model/channels/channels';
import type {ChannelMemberRecord, ChannelRecord} from '@/model/channels/types';
import {getChannelMembersInChannels, getStoredChannel} from '@/store/selectors/channels/channels';
import {getCurrentChannelId} from '@/store/selectors/current';
import {getMyPreferences} from '@/store/selectors/settings/preferences';
import type {GlobalState} from '@/store/state';
import type {ById} from '@/utils/records';

/** The loaded memberships of the current channel by user id. Undefined if there are none. */
export const getMembersInCurrentChannel = (state: GlobalState): ById<ChannelMemberRecord> | undefined =>
    getChannelMembersInChannels(state)[getCurrentChannelId(state)];

export const isCurrentChannelFavorite = (state: GlobalState): boolean =>
    isFavoriteChannel(getMyPreferences(state), getCurrentChannelId(state));

/** False while the channel is not loaded. */
const isCurrentChannel = (test: (channel: ChannelRecord) => boolean) => (state: GlobalState) => {
    const channel = getStoredChannel(state, getCurrentChannelId(state));
    return channel !== undefined && test(channel);
};

export const isCurrentChannelArchived = isCurrentChannel(isArchivedChannel);
/** Whether the current channel is the team's main channel, which all members join automatically. */
export const isCurrentChannelDefault = isCurrentChannel(isDefault);
