/*
 * Fetches the call state of the user's channels and dispatches it as two tables keyed by channel
 * id: the running calls, and whether calls are enabled. The answer is used only if both tables in
 * the store are still the same objects as before the request; otherwise loading starts over. After
 * the dispatch, missing profiles of the participants are requested, and the joined call is ended
 * if the answer doesn't list it.
 */
import {loadForEvent} from '@/actions/live/resync_state';
import {type AsyncAction, callServer} from '@/actions/server_call';
import {getMissingProfilesByIds} from '@/actions/users/profiles';
import type {CallsChannelState} from '@/client/calls';
import type {VoiceCall} from '@/model/calls';
import type {ActionPayloads} from '@/store/actions';
import {getJoinedChannelId, isCallsFeatureEnabled} from '@/store/selectors/calls';

/**
 * `states` is matched to `users` by index, and a user without a state counts as muted: users [a,
 * b] with states [{unmuted: true}] leave a unmuted and b muted.
 */
const toVoiceCall = (channelId: string, call: NonNullable<CallsChannelState['call']>): VoiceCall => ({
    participants: Object.fromEntries(
        call.users.map((id, index) => [id, {id, muted: call.states?.[index]?.unmuted !== true}]),
    ),
    channelId,
    startTime: call.start_at,
    screenOn: call.screen_sharing_id,
    threadId: call.thread_id,
});

type LoadedCalls = ActionPayloads['RECEIVED_CALLS']['data'];

/** Loads the running calls, and which channels have calls enabled. Also tells the user if the joined call has ended. */
export const loadCalls = (): AsyncAction<LoadedCalls> => async (dispatch, getState) => {
    if (!isCallsFeatureEnabled(getState())) {
        return {data: {calls: {}, enabled: {}}};
    }
    const before = getState().entities.calls;
    const {data, error} = await dispatch(callServer(client => client.getCalls()));
    if (!data) {
        return {error};
    }
    const current = getState().entities.calls;
    if (current.calls !== before.calls || current.enabled !== before.enabled) {
        // The answer may be older than an event that arrived during the request.
        return dispatch(loadCalls());
    }
    const running = data.flatMap(({channel_id, call}) => (call ? [toVoiceCall(channel_id, call)] : []));
    const calls = Object.fromEntries(running.map(call => [call.channelId, call]));
    const enabled = Object.fromEntries(data.map(channel => [channel.channel_id, channel.enabled]));
    dispatch({type: 'RECEIVED_CALLS', data: {calls, enabled}});
    const userIds = running.flatMap(({participants}) => Object.keys(participants));
    dispatch(loadForEvent(getMissingProfilesByIds(userIds)));
    // A call that the user joined or switched to during the request isn't in question here, so the
    // joined channel must be the same before and after.
    if (before.joined && !calls[before.joined] && before.joined === getJoinedChannelId(getState())) {
        const {endCall} = await import('./join_and_leave_call');
        dispatch(endCall());
    }
    return {data: {calls, enabled}};
};
