import {getCalls, getJoinedChannelId} from '@/store/selectors/calls';
import {getChannelNameWithTeam} from '@/store/selectors/channels/channels';
import type {Thunk} from '@/store/store';

/**
 * Joins the call of a channel, or starts one if there is none. Asks the user first only if they are in another call.
 * `onConfirm` is called before joining, with or without that question. Tells the user if joining fails, or if the
 * channel's call has ended during the question.
 */
export const leaveAndJoinWithAlert =
    (channelId: string, onConfirm?: () => void): Thunk<Promise<void>> =>
    async (dispatch, getState, {ask, tell}) => {
        const joined = getJoinedChannelId(getState());
        const hasCall = () => channelId in getCalls(getState());
        const hadCall = hasCall();
        const nameOf = (id: string) => getChannelNameWithTeam(getState(), id);
        if (joined && joined !== channelId) {
            const isConfirmed = await ask({
                title: 'mobile.calls.switch.title',
                text: 'mobile.calls.switch.text',
                accept: 'mobile.calls.switch.accept',
                decline: 'mobile.alert_dialog.alertCancel',
                values: {callChannelName: nameOf(joined), currentChannelName: nameOf(channelId)},
            });
            if (!isConfirmed) {
                return;
            }
            if (hadCall && !hasCall()) {
                tell('mobile.calls.ended');
                return;
            }
        }
        onConfirm?.();
        try {
            // Loaded with the first call.
            const {joinCall} = await import('./join_and_leave_call');
            await dispatch(joinCall(channelId));
        } catch {
            tell('mobile.calls.join_failed');
        }
    };
