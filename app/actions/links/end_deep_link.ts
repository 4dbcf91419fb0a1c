import {isChannelOpen, selectInitialChannel} from '@/actions/channels/switch_channel';
import {setDeepLinkURL} from '@/actions/session/app_state';
import {getCurrentTeamId} from '@/store/selectors/current';
import type {Thunk} from '@/store/store';

/**
 * Ends the link that has opened the app, after it was followed or its message was closed. Opens the last viewed channel
 * unless the link has opened one.
 */
export const endDeepLink = (): Thunk<Promise<void>> => async (dispatch, getState) => {
    dispatch(setDeepLinkURL(''));
    if (!dispatch(isChannelOpen())) {
        await dispatch(selectInitialChannel(getCurrentTeamId(getState())));
    }
};
