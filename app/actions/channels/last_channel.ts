import {getUserIdFromChannelName, isDirectChannel, isGroupChannel} from '@/model/channels/channels';
import {Preferences} from '@/model/settings/preferences';
import {isSwitchedOn} from '@/model/sidebar/conversations';
import {getAllChannels, getMyChannelMember} from '@/store/selectors/channels/channels';
import {getRedirectChannelForTeam} from '@/store/selectors/channels/default_channel';
import {getCurrentUserId} from '@/store/selectors/current';
import {getMyPreferences} from '@/store/selectors/settings/preferences';
import type {GlobalState} from '@/store/state';

/** The channel to open in a team: the one that the user saw there last, if it can still be found there. */
export function lastChannelIdForTeam(state: GlobalState, teamId: string): string {
    const lastId = state.views.team.lastChannelForTeam[teamId]?.[0] ?? '';
    return isShownInTeam(state, teamId, lastId) ? lastId : (getRedirectChannelForTeam(state, teamId)?.id ?? '');
}

/** Whether the user finds a channel while in a team: one of the team's, or a conversation kept in the sidebar. */
export function isShownInTeam(state: GlobalState, teamId: string, channelId: string): boolean {
    const channel = getAllChannels(state)[channelId];
    if (!channel || !getMyChannelMember(state, channelId)) {
        return false;
    }
    const preferences = getMyPreferences(state);
    if (isDirectChannel(channel)) {
        const teammateId = getUserIdFromChannelName(getCurrentUserId(state), channel.name);
        return isSwitchedOn(preferences, Preferences.CATEGORY_DIRECT_CHANNEL_SHOW, teammateId);
    }
    return isGroupChannel(channel)
        ? isSwitchedOn(preferences, Preferences.CATEGORY_GROUP_CHANNEL_SHOW, channelId)
        : channel.team_id === teamId;
}
