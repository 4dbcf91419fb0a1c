import {loadSidebar} from '@/actions/direct_messages/load_direct_messages';
import type {AsyncAction} from '@/actions/server_call';
import {getAllChannels} from '@/store/selectors/channels/channels';
import {getMyChannelMemberships} from '@/store/selectors/current';

/** Runs `loadSidebar` for all stored channels. */
export const loadProfilesForDirect = (): AsyncAction => (dispatch, getState) =>
    dispatch(
        loadSidebar({
            channels: Object.values(getAllChannels(getState())),
            channelMembers: Object.values(getMyChannelMemberships(getState())),
        }),
    );
