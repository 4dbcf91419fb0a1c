/*
 * Saves a user's notification settings for a channel on the server and then merges them into the
 * stored membership. Requests for one channel share an `inTurn` key. The store is read after the
 * answer, so changes made during the request are part of the merge.
 */
import {inTurn} from '@/actions/in_turn';
import {type AsyncAction, callServer} from '@/actions/server_call';
import {compareNotifyProps} from '@/model/channels/channels';
import type {ChannelNotifyProps} from '@/model/channels/types';
import {type Action, batchActions} from '@/store/actions';
import {getMyChannelMember as getStoredMember} from '@/store/selectors/channels/channels';
import {findMyChannel, myChannelRecords} from './reading_records';

export const updateChannelNotifyProps =
    (userId: string, channelId: string, props: ChannelNotifyProps): AsyncAction =>
    async (dispatch, getState) => {
        const sent = {user_id: userId, channel_id: channelId, ...props};
        const {error} = await dispatch(
            inTurn(
                `settings of ${channelId}`,
                callServer(client => client.updateChannelNotifyProps(sent)),
            ),
        );
        if (error) {
            return {error};
        }
        const mine = findMyChannel(getState(), channelId);
        const stored = getStoredMember(getState(), channelId)?.notify_props;
        // The new values win, and the others stay: stored `{a: 1, b: 2}` with props `{b: 3}` gives
        // `{a: 1, b: 3}`.
        const notifyProps = {...stored, ...props};
        // Without stored settings, nothing is dispatched, but the caller still gets a success.
        if (stored && !compareNotifyProps(notifyProps, stored)) {
            const actions: Action[] = [{type: 'RECEIVED_CHANNEL_PROPS', data: {channel_id: channelId, notifyProps}}];
            if (mine) {
                // Teams do not count what is unread in muted channels.
                const member = {...mine.member, notify_props: notifyProps};
                actions.unshift(...myChannelRecords(getState(), {...mine, member}));
            }
            dispatch(batchActions(actions));
        }
        return {data: true};
    };
