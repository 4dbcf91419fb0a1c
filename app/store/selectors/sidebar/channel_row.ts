import {
    getUserIdFromChannelName,
    isChannelMuted,
    isDefault,
    isDirectChannel,
    isFavoriteChannel,
} from '@/model/channels/channels';
import type {ChannelRecord, ChannelType} from '@/model/channels/types';
import {getMsgCountInChannel} from '@/model/channels/unread_counts';
import {displayUsername} from '@/model/users/users';
import {getCalls, isCallsFeatureEnabled} from '@/store/selectors/calls';
import {getChannel, getMyChannelMember, getStoredChannel} from '@/store/selectors/channels/channels';
import {shouldHideDefaultChannel} from '@/store/selectors/channels/default_channel';
import {getDistinctMembers, hasNamesake} from '@/store/selectors/channels/namesakes';
import {isManuallyUnread} from '@/store/selectors/channels/unread_counts';
import {getCurrentChannelId, getCurrentUserId} from '@/store/selectors/current';
import {
    getMyPreferences,
    getTeammateNameDisplaySetting,
    isCollapsedThreadsEnabled,
} from '@/store/selectors/settings/preferences';
import {getViewingGlobalThreads} from '@/store/selectors/threads';
import {getUser} from '@/store/selectors/users/users';
import {getDraftForChannel} from '@/store/selectors/views';
import type {GlobalState} from '@/store/state';

/** A channel of the sidebar or of its search, which lists users as direct channels that may not exist yet. */
export type ListedChannel = Pick<ChannelRecord, 'id' | 'display_name' | 'type' | 'name' | 'delete_at'> &
    Partial<Pick<ChannelRecord, 'fake' | 'shared'>>;

/** The content of a sidebar row, in plain values, so that it re-renders only when one of them changes. */
export interface ChannelRow {
    displayName: string;
    /** Tells people with the same name apart. Otherwise, only search results have it. Empty if it is the name. */
    username: string;
    hasNamesake: boolean;
    /** Tells groups apart whose long names begin alike. Otherwise empty. */
    distinctMembers: string;
    type: ChannelType;
    teammateId?: string;
    isMyself: boolean;
    /** Also true for a direct channel with a deactivated user. */
    isArchived: boolean;
    isShared: boolean;
    isMuted: boolean;
    isManuallyUnread: boolean;
    /** The channel is open, and the threads screen doesn't cover it. */
    isActive: boolean;
    /** Always false for the current channel. */
    hasDraft: boolean;
    hasCall: boolean;
    mentions: number;
}

const hasDraftIn = (state: GlobalState, channelId: string): boolean => {
    const {draft = '', files = []} = getDraftForChannel(state, channelId);
    return draft.trim() !== '' || files.length > 0;
};

/**
 * Returns the row of a channel, or undefined if the sidebar hides it. Search results (`found`) are shown even if
 * archived.
 */
export function getChannelRow(state: GlobalState, channelId: string, found?: ListedChannel): ChannelRow | undefined {
    const channel: ListedChannel | undefined = found ?? getChannel(state, channelId);
    if (!channel) {
        return undefined;
    }
    const myId = getCurrentUserId(state);
    const isCurrent = getCurrentChannelId(state) === channelId;
    const teammateId = isDirectChannel(channel) ? getUserIdFromChannelName(myId, channel.name) : undefined;
    const teammate = teammateId ? getUser(state, teammateId) : undefined;
    const displayName = teammate
        ? displayUsername(teammate, getTeammateNameDisplaySetting(state))
        : channel.display_name;
    const isNamesake = teammate !== undefined && hasNamesake(state, teammate.id, found !== undefined);
    const isArchived = (teammate ?? channel).delete_at > 0;

    const member = getMyChannelMember(state, channelId);
    const collapsedThreads = isCollapsedThreadsEnabled(state);
    const mentions = (collapsedThreads ? member?.mention_count_root : member?.mention_count) ?? 0;
    const isMuted = isChannelMuted(member);

    const isUnread = () => {
        const stored = getStoredChannel(state, channelId);
        return (
            mentions > 0 || (!isMuted && stored && member && getMsgCountInChannel(collapsedThreads, stored, member) > 0)
        );
    };
    const isHiddenDefault =
        !found &&
        !isCurrent &&
        isDefault(channel) &&
        shouldHideDefaultChannel(state, channel) &&
        !isFavoriteChannel(getMyPreferences(state), channelId) &&
        !isUnread();
    // Unread posts of a colleague who has left are still listed.
    const isHiddenArchived = isArchived && !isCurrent && !found && !(teammate && isUnread());
    if (!displayName || isHiddenDefault || isHiddenArchived) {
        return undefined;
    }
    return {
        displayName,
        username: teammate && (found || isNamesake) && teammate.username !== displayName ? teammate.username : '',
        hasNamesake: isNamesake,
        distinctMembers: getDistinctMembers(state, channelId),
        type: channel.type,
        teammateId,
        isMyself: teammateId === myId,
        isArchived,
        isShared: Boolean(channel.shared) && !isDirectChannel(channel),
        isMuted,
        isManuallyUnread: isManuallyUnread(state, channelId),
        isActive: isCurrent && !getViewingGlobalThreads(state),
        hasDraft: !isCurrent && hasDraftIn(state, channelId),
        hasCall: isCallsFeatureEnabled(state) && channelId in getCalls(state),
        mentions,
    };
}
