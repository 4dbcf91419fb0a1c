import {MicrophoneError, type MicrophoneFault} from '@platform/microphone';
import type {AsyncAction} from '@/actions/server_call';
import type {MessageId} from '@/i18n/messages';
import {perServices} from '@/services';
import {getJoinedChannelId} from '@/store/selectors/calls';
import {getCurrentUserId} from '@/store/selectors/current';
import type {Thunk} from '@/store/store';
import {type CallsClient, newClient} from './calls_client';

/** The client of the call that the user has joined or is joining, and the channel that it was created for. */
const currentOf = perServices('call', (): {client?: CallsClient; channelId?: string} => ({}));

const closeClient = (): Thunk => (dispatch, _getState, services) => {
    const current = currentOf(services);
    const {client} = current;
    current.client = undefined;
    client?.disconnect();
    dispatch({type: 'RECEIVED_MYSELF_LEFT_CALL'});
};

export const leaveCall = (): Thunk => (dispatch, getState) => {
    const channelId = getJoinedChannelId(getState());
    dispatch(closeClient());
    // Otherwise the join bar would flash until the server reports the end of a call without other participants.
    dispatch({type: 'RECEIVED_LEFT_CALL', data: {channelId, userId: getCurrentUserId(getState())}});
};

/** Closes the user's call after it has ended or failed, and shows a message about it. */
export const endCall =
    (message: MessageId = 'mobile.calls.ended'): Thunk =>
    (dispatch, _getState, {tell}) => {
        dispatch(closeClient());
        tell(message);
    };

/**
 * Joins a channel's call, muted, or starts one. Leaves any other call first. Tells the user if that fails. Does nothing
 * if the user has joined the call or is joining it.
 */
export const joinCall =
    (channelId: string): AsyncAction<string> =>
    async (dispatch, getState, services) => {
        const {client, events} = services;
        const current = currentOf(services);
        if (current.client && current.channelId === channelId) {
            return {data: channelId};
        }
        dispatch(leaveCall());
        const call = newClient({
            channelId,
            client,
            onClose() {
                for (const stop of stops) {
                    stop();
                }
                if (current.client === call) {
                    dispatch(endCall(getJoinedChannelId(getState()) ? undefined : 'mobile.calls.join_failed'));
                }
            },
            onScreenShare: url => dispatch({type: 'SET_SCREENSHARE_URL', data: url}),
            onMuteChange: isUnmuted => dispatch({type: 'RECEIVED_MYSELF_UNMUTED', data: isUnmuted}),
        });
        // Both events end the session of this user.
        const stops = (['NAVIGATION_RESET', 'USER_CHANGED'] as const).map(event =>
            events.on(event, () => dispatch(leaveCall())),
        );
        current.client = call;
        current.channelId = channelId;
        try {
            await call.waitForReady();
        } catch (error) {
            return {error};
        }
        dispatch({type: 'RECEIVED_MYSELF_JOINED_CALL', data: channelId});
        return {data: channelId};
    };

export const muteMyself = (): Thunk => (_dispatch, _getState, services) => currentOf(services).client?.mute();

const MICROPHONE_FAULTS: Record<MicrophoneFault, MessageId> = {
    insecure: 'mobile.calls.microphone_insecure',
    refused: 'mobile.calls.microphone_refused',
    missing: 'mobile.calls.microphone_missing',
};

/** Switches the microphone on. Tells the user if there is none, or if the app may not use it. */
export const unmuteMyself = (): Thunk<Promise<void>> => async (_dispatch, _getState, services) => {
    try {
        await currentOf(services).client?.unmute();
    } catch (error) {
        services.tell(MICROPHONE_FAULTS[error instanceof MicrophoneError ? error.fault : 'missing']);
    }
};
