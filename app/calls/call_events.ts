/*
 * Translates the server's websocket events about calls into changes of the app. `handleCallEvent`
 * finds a handler by the event's name, and that handler turns the frame into a thunk. Most
 * handlers only store what they read from the frame, while voice events go to the listeners of
 * `events` instead of the store. A user who connects takes more steps, since the call itself may
 * be unknown here.
 */
import {loadForEvent} from '@/actions/live/resync_state';
import {startLoad} from '@/actions/loads';
import {getMissingProfilesByIds} from '@/actions/users/profiles';
import type {ServerMessage} from '@/client/server_message';
import {WebsocketEvents} from '@/model/websocket_events';
import type {Action, ActionType} from '@/store/actions';
import {getCalls} from '@/store/selectors/calls';
import type {Thunk} from '@/store/store';
import {loadCalls} from './load_calls';

type CallEventHandler = (frame: ServerMessage) => Thunk;

/**
 * A frame without a channel gives an empty id, which matches no call.
 */
const channelOf = ({broadcast}: ServerMessage): string => broadcast?.channel_id ?? '';

const participantOf = (frame: ServerMessage) => ({channelId: channelOf(frame), userId: String(frame.data?.userID)});

/**
 * Makes a handler that dispatches one action with what `read` takes from the frame. The cast hides
 * a mismatch between `type` and the data from the compiler, so check the two against each other
 * when adding one.
 */
const store =
    (type: ActionType, read: (frame: ServerMessage) => unknown): CallEventHandler =>
    frame =>
    dispatch => {
        dispatch({type, data: read(frame)} as Action);
    };

const handleCallChannelEnabled = store('RECEIVED_CHANNEL_CALL_ENABLED', channelOf);
const handleCallChannelDisabled = store('RECEIVED_CHANNEL_CALL_DISABLED', channelOf);
/**
 * Starts without participants; they are added by their own connected events. A frame without data
 * gives undefined fields instead of throwing.
 */
const handleCallStarted = store('RECEIVED_CALL_STARTED', ({data = {}}) => ({
    channelId: data.channelID,
    startTime: data.start_at,
    threadId: data.thread_id,
    participants: {},
}));
const handleCallUserDisconnected = store('RECEIVED_LEFT_CALL', participantOf);
const handleCallUserMuted = store('RECEIVED_MUTE_USER_CALL', participantOf);
const handleCallUserUnmuted = store('RECEIVED_UNMUTE_USER_CALL', participantOf);
const handleCallScreenOn = store('RECEIVED_CHANNEL_CALL_SCREEN_ON', participantOf);
const handleCallScreenOff = store('RECEIVED_CHANNEL_CALL_SCREEN_OFF', participantOf);

const handleCallUserConnected: CallEventHandler = frame => (dispatch, getState) => {
    const participant = participantOf(frame);
    // Must come first, because a participant can only be added to a call that the store has. In
    // the other case the load brings the participant along with the call, so nothing more is
    // dispatched here.
    if (!getCalls(getState())[participant.channelId]) {
        // The user has left the call and joined it again before the server noticed, so no event says that it started.
        dispatch(startLoad({key: 'missed call', run: loadForEvent(loadCalls())}));
        return;
    }
    // No event says that users stop talking when they leave the call, or join it on another device.
    dispatch(handleCallUserVoiceOff(frame));
    dispatch({type: 'RECEIVED_JOINED_CALL', data: participant});
    // Comes last and is not awaited: the participant is stored by id at once, and the profile may
    // follow later.
    dispatch(loadForEvent(getMissingProfilesByIds([participant.userId])));
};

const handleCallUserVoiceOn: CallEventHandler =
    frame =>
    (_dispatch, _getState, {events}) =>
        events.emit('custom_com.halvane.calls_user_voice_on', participantOf(frame));
const handleCallUserVoiceOff: CallEventHandler =
    frame =>
    (_dispatch, _getState, {events}) =>
        events.emit('custom_com.halvane.calls_user_voice_off', participantOf(frame));

const handlers: Record<string, CallEventHandler> = {
    [WebsocketEvents.CALLS_CHANNEL_ENABLED]: handleCallChannelEnabled,
    [WebsocketEvents.CALLS_CHANNEL_DISABLED]: handleCallChannelDisabled,
    [WebsocketEvents.CALLS_CALL_START]: handleCallStarted,
    [WebsocketEvents.CALLS_USER_CONNECTED]: handleCallUserConnected,
    [WebsocketEvents.CALLS_USER_DISCONNECTED]: handleCallUserDisconnected,
    [WebsocketEvents.CALLS_USER_MUTED]: handleCallUserMuted,
    [WebsocketEvents.CALLS_USER_UNMUTED]: handleCallUserUnmuted,
    [WebsocketEvents.CALLS_USER_VOICE_ON]: handleCallUserVoiceOn,
    [WebsocketEvents.CALLS_USER_VOICE_OFF]: handleCallUserVoiceOff,
    [WebsocketEvents.CALLS_SCREEN_ON]: handleCallScreenOn,
    [WebsocketEvents.CALLS_SCREEN_OFF]: handleCallScreenOff,
};

/** Handles the server's events about calls, of all channels. */
export const handleCallEvent =
    (frame: ServerMessage): Thunk =>
    dispatch => {
        // The own-property check keeps a name such as "toString" from finding a method inherited
        // from Object. Unknown events, and frames without one, are ignored.
        const handle = Object.hasOwn(handlers, frame.event ?? '') && handlers[frame.event ?? ''];
        if (handle) {
            dispatch(handle(frame));
        }
    };
