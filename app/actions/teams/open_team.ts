import {markChannelViewedAndReadOnReconnect} from '@/actions/channels/mark_channel_read';
import {selectInitialChannel} from '@/actions/channels/switch_channel';
import type {AsyncAction} from '@/actions/frame';
import {getCurrentChannelId, getCurrentTeamId} from '@/store/selectors/current';
import {loadChannelsForTeam, type TeamChannels} from './load_team_channels';

/** Brings the main screen up to date in a team, with the channel that the user was in last. */
export const openTeam =
    (teamId: string): AsyncAction<TeamChannels> =>
    async (dispatch, getState) => {
        const place = getCurrentChannelId(getState());
        const result = await dispatch(loadChannelsForTeam(teamId));
        const current = getCurrentChannelId(getState());
        if (result.error || teamId !== getCurrentTeamId(getState())) {
            return result;
        }
        if (current === place) {
            await dispatch(selectInitialChannel(teamId));
        } else {
            // The user is reading a channel that was opened in the meantime, of which the answer may know nothing.
            dispatch(markChannelViewedAndReadOnReconnect(current));
        }
        return result;
    };
