import {fetchMyChannelMember} from '@/actions/channels/load_channel';
import type {AsyncAction} from '@/actions/server_call';
import type {MessageId} from '@/i18n/messages';
import {isPermanentError} from '@/model/server_error';
import {perServices} from '@/services';
import {getCalls, getJoinedChannelId} from '@/store/selectors/calls';
import {getCurrentChannelId, getCurrentUserId} from '@/store/selectors/current';
import type {Thunk} from '@/store/store';
import {type CallsClient, newClient} from './calls_client';
import {loadCalls} from './load_calls';

/** The client of the call that the user has joined or is joining, and the channel that it was created for. */
export const joinedCallOf = perServices('call', (): {client?: CallsClient; channelId?: string} => ({}));

const closeClient = (): Thunk => (dispatch, _getState, services) => {
    const current = joinedCallOf(services);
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

/** The events that tell who is in the call arrive over another connection. */
const EVENTS_DELAY_MS = 500;

/** Tells the user why the call was closed on this device. If the user has lost the open channel, another alert says so. */
const tellReason =
    (channelId: string, isByServer: boolean): Thunk<Promise<void>> =>
    async (dispatch, getState, {tell}) => {
        const isOpen = getState().websocket.connected && getCurrentChannelId(getState()) === channelId;
        await new Promise(resolve => setTimeout(resolve, EVENTS_DELAY_MS));
        if (isByServer) {
            // The events can take longer on a busy phone, and none arrive while the app is in the background.
            const [{error}] = await Promise.all([dispatch(fetchMyChannelMember(channelId)), dispatch(loadCalls())]);
            if (error && isPermanentError(error)) {
                return isOpen ? undefined : tell('mobile.calls.removed');
            }
        }
        const state = getState();
        const call = getCalls(state)[channelId];
        if (!call) {
            tell('mobile.calls.ended');
        } else if (!isByServer) {
            tell('mobile.calls.connection_lost');
        } else {
            const isParticipant = getCurrentUserId(state) in call.participants;
            tell(isParticipant ? 'mobile.calls.joined_elsewhere' : 'mobile.calls.removed');
        }
    };

/**
 * Joins a channel's call, muted, or starts one. Leaves any other call first. Tells the user if that fails. Does nothing
 * if the user has joined the call or is joining it.
 */
export const joinCall =
    (channelId: string): AsyncAction<string> =>
    async (dispatch, getState, services) => {
        const {client, events} = services;
        const current = joinedCallOf(services);
        if (current.client && current.channelId === channelId) {
            return {data: channelId};
        }
        dispatch(leaveCall());
        let wasConnected = false;
        const call = newClient({
            channelId,
            client,
            onConnectedChange(isConnected) {
                wasConnected ||= isConnected;
                dispatch({type: 'RECEIVED_CALL_CONNECTED', data: isConnected});
            },
            onClose(isByServer) {
                for (const stop of stops) {
                    stop();
                }
                if (current.client !== call) {
                    return;
                }
                const hasJoined = getJoinedChannelId(getState()) !== '';
                if (isByServer ? hasJoined : wasConnected) {
                    dispatch(closeClient());
                    dispatch(tellReason(channelId, isByServer));
                } else {
                    dispatch(endCall(hasJoined ? 'mobile.calls.blocked' : 'mobile.calls.join_failed'));
                }
            },
            onScreenShare: url => dispatch({type: 'SET_SCREENSHARE_URL', data: url}),
            onMuteChange: isUnmuted => dispatch({type: 'RECEIVED_MYSELF_UNMUTED', data: isUnmuted}),
            onMicrophoneLost: () => services.tell('mobile.calls.microphone_lost'),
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
