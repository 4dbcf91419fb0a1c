import {expectOtherField} from '@platform/focus_for_typing';
import {joinChannel} from '@/actions/channels/join_channel';
import {handleSelectChannel, startNavigation} from '@/actions/channels/switch_channel';
import {makeDirectChannel} from '@/actions/direct_messages/create_direct_message';
import {tell} from '@/alerts/alerts';
import {isDirectChannel} from '@/model/channels/channels';
import {showMainScreen} from '@/navigation/helpers';
import {getCurrentUserId} from '@/store/selectors/current';
import type {ListedChannel} from '@/store/selectors/sidebar/channel_row';
import type {Thunk} from '@/store/store';

/** Creates the direct channel or joins the channel. Then opens it, unless the user has opened another one since. */
const joinAndOpen =
    (channel: ListedChannel): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        const {id, display_name: displayName} = channel;
        if (isDirectChannel(channel)) {
            const {error} = await dispatch(makeDirectChannel(id));
            if (error) {
                tell({text: 'mobile.open_dm.error', values: {displayName}, error});
            }
            return;
        }
        const isLatest = dispatch(startNavigation());
        const {error} = await dispatch(joinChannel(getCurrentUserId(getState()), {channelId: id}));
        if (error) {
            tell({text: 'mobile.join_channel.error', values: {displayName}, error});
        } else if (isLatest()) {
            dispatch(handleSelectChannel(id));
        }
    };

/**
 * Opens the channel of a pressed row, after joining or creating it if the user is not a member yet. The drawer closes
 * at once, without waiting for the server. If the server refuses, an alert is shown.
 */
export const selectChannel =
    (channelId: string, channel: ListedChannel | undefined): Thunk =>
    dispatch => {
        showMainScreen();
        if (channel?.fake) {
            expectOtherField(dispatch(joinAndOpen(channel)));
        } else {
            dispatch(handleSelectChannel(channelId));
        }
    };
