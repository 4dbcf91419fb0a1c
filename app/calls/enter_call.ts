import {getJoinedChannelId} from '@/store/selectors/calls';
import {getChannel} from '@/store/selectors/channels/channels';
import type {Thunk} from '@/store/store';

/** Joins a channel's call, after a confirmation if the user is in another one. Resolves to whether the user has joined. */
export const leaveAndJoinWithAlert =
    (channelId: string): Thunk<Promise<boolean>> =>
    async (dispatch, getState, {ask, tell}) => {
        const joined = getJoinedChannelId(getState());
        const nameOf = (id: string) => getChannel(getState(), id)?.display_name ?? '';
        const isSure =
            ['', channelId].includes(joined) ||
            (await ask({
                title: 'mobile.calls.switch.title',
                text: 'mobile.calls.switch.text',
                accept: 'mobile.calls.switch.accept',
                decline: 'mobile.alert_dialog.alertCancel',
                values: {callChannelName: nameOf(joined), currentChannelName: nameOf(channelId)},
            }));
        if (!isSure) {
            return false;
        }
        try {
            // Loaded with the first call.
            const {joinCall} = await import('./join_call');
            const {data} = await dispatch(joinCall(channelId));
            return data !== undefined;
        } catch {
            tell('mobile.calls.join_failed');
            return false;
        }
    };
