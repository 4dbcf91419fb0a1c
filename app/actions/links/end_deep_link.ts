import {markChannelViewedAndReadOnReconnect} from '@/actions/channels/mark_channel_read';
import {isCurrentChannelOpen} from '@/actions/channels/opened_channel';
import {selectInitialChannel} from '@/actions/channels/switch_channel';
import {setDeepLinkURL} from '@/actions/session/app_state';
import {selectDefaultTeam} from '@/actions/teams/switch_team';
import {getCurrentChannelId, getCurrentTeamId} from '@/store/selectors/current';
import type {Thunk} from '@/store/store';

/**
 * Ends the link that has opened the app, after it was followed or its message or page was closed. Opens the last viewed
 * channel unless the link has opened one. For a user without a team, opens the screen to join one.
 */
export const endDeepLink = (): Thunk<Promise<void>> => async (dispatch, getState) => {
    dispatch(setDeepLinkURL(''));
    if (!getCurrentTeamId(getState())) {
        await dispatch(selectDefaultTeam());
    } else if (!dispatch(isCurrentChannelOpen())) {
        await dispatch(selectInitialChannel(getCurrentTeamId(getState())));
    } else {
        // Its posts may have been loaded while the link covered it.
        dispatch(markChannelViewedAndReadOnReconnect(getCurrentChannelId(getState())));
    }
};
