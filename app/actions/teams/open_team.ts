import {loadChannelsForTeam, type TeamChannels} from '@/actions/channels/load_team_channels';
import {markChannelViewedAndReadOnReconnect} from '@/actions/channels/mark_channel_read';
import {isCurrentChannelOpen} from '@/actions/channels/opened_channel';
import {selectInitialChannel} from '@/actions/channels/switch_channel';
import {warnOfLostChannels} from '@/actions/drafts/save_draft';
import type {Load} from '@/actions/loads';
import type {AsyncAction} from '@/actions/server_call';
import {RuntimeState} from '@/runtime_state';
import {isReadSinceMarked} from '@/store/selectors/channels/unread_counts';
import {getCurrentChannelId, getCurrentTeamId} from '@/store/selectors/current';
import {getDeepLinkUrl} from '@/store/selectors/views';
import {recountTeams} from './recount_teams';

/* This folder handles teams: joining, leaving, opening and switching. */

/**
 * Loads a team's channels. If it is the current team, opens the channel viewed last, or marks the channel that the user
 * has opened as read again. If the load fails, still opens a stored channel, and resolves to the error.
 */
export const openTeam =
    (teamId: string): AsyncAction<TeamChannels> =>
    async (dispatch, getState) => {
        const before = getState();
        const result = await dispatch(loadChannelsForTeam(teamId));
        if (teamId !== getCurrentTeamId(getState())) {
            // The counts that were stored when the user left the team lack the channels that were not loaded yet.
            dispatch(recountTeams());
            return result;
        }
        const channelId = getCurrentChannelId(getState());
        if (isReadSinceMarked(before, getState(), channelId)) {
            dispatch({type: 'REMOVE_MANUALLY_UNREAD', data: {channelId}});
        }
        dispatch(warnOfLostChannels(before));
        if (!dispatch(isCurrentChannelOpen())) {
            // The link or notification that has started the app opens its own channel.
            if (!getDeepLinkUrl(getState()) && !RuntimeState.getStartFromNotification()) {
                await dispatch(selectInitialChannel(teamId));
            }
        } else if (result.data) {
            // The response may still count the channel's posts as unread.
            dispatch(markChannelViewedAndReadOnReconnect(channelId));
        }
        return result;
    };

/** Describes the load of a team's channels, which also opens one of them. Use it with `useLoad`. */
export const teamChannels = (teamId: string): Load => ({key: `channels of team ${teamId}`, run: openTeam(teamId)});
