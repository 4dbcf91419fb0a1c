import {selectInitialChannel} from '@/actions/channels/switch_channel';
import {type AsyncAction, tellFailure} from '@/actions/server_call';
import type {MessageId} from '@/i18n/messages';
import {getUserIdFromChannelName} from '@/model/channels/channels';
import type {ChannelRecord} from '@/model/channels/types';
import {getCurrentChannelId, getCurrentTeamId, getCurrentUserId} from '@/store/selectors/current';
import type {Thunk} from '@/store/store';
import {toggleDMChannel, toggleGMChannel} from './show_direct_message';

/** Hides a conversation. If it is the current channel, the team's default channel opens in its place. */
const close =
    ({id}: ChannelRecord, hide: AsyncAction, title: MessageId): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        // The store hides it at once, so that it is not selected again below.
        dispatch(tellFailure(hide, title));
        if (id === getCurrentChannelId(getState())) {
            await dispatch(selectInitialChannel(getCurrentTeamId(getState())));
        }
    };

/** Hides a direct channel in the sidebar. If it is the current one, the default channel opens. */
export const closeDMChannel =
    (channel: ChannelRecord): Thunk<Promise<void>> =>
    (dispatch, getState) => {
        const teammateId = getUserIdFromChannelName(getCurrentUserId(getState()), channel.name);
        return dispatch(close(channel, toggleDMChannel(teammateId, 'false'), 'mobile.channel_list.closeDM'));
    };

/** Hides a group channel in the sidebar. If it is the current one, the default channel opens. */
export const closeGMChannel = (channel: ChannelRecord) =>
    close(channel, toggleGMChannel(channel.id, 'false'), 'mobile.channel_list.closeGM');
