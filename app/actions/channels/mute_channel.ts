import type {AsyncAction} from '@/actions/server_call';
import {NotificationLevels} from '@/model/views';
import {getCurrentUserId} from '@/store/selectors/current';
import {updateChannelNotifyProps} from './channel_notifications';

/** Mutes or unmutes a channel. A muted channel becomes unread only when somebody mentions the user. */
export const muteChannel =
    (channelId: string, isMuted = true): AsyncAction =>
    (dispatch, getState) => {
        const mark_unread = isMuted ? NotificationLevels.MENTION : NotificationLevels.ALL;
        return dispatch(updateChannelNotifyProps(getCurrentUserId(getState()), channelId, {mark_unread}));
    };
