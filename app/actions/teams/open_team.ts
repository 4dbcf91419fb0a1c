import {markChannelViewedAndReadOnReconnect} from '@/actions/channels/mark_channel_read';
import {selectInitialChannel} from '@/actions/channels/switch_channel';
import type {AsyncAction} from '@/actions/server_call';
import {getCurrentChannelId, getCurrentTeamId} from '@/store/selectors/current';
import {loadChannelsForTeam, type TeamChannels} from './load_team_channels';

/** Loads a team's channels and opens the channel that the user last viewed there. */
export const openTeam =
    (teamId: string): AsyncAction<TeamChannels> =>
    async (dispatch, getState) => {
        const channelIdBefore = getCurrentChannelId(getState());
        const result = await dispatch(loadChannelsForTeam(teamId));
        const current = getCurrentChannelId(getState());
        if (result.error || teamId !== getCurrentTeamId(getState())) {
            return result;
        }
        if (current === channelIdBefore) {
            await dispatch(selectInitialChannel(teamId));
        } else {
            // The user has opened this channel during the request, so the response may still count its posts as unread.
            dispatch(markChannelViewedAndReadOnReconnect(current));
        }
        return result;
    };
