import type {CallParticipant, VoiceCall} from '@/model/calls';
import {getFeatureFlagValue} from '@/store/selectors/config';
import {getCurrentChannelId, getCurrentUserId} from '@/store/selectors/current';
import type {GlobalState} from '@/store/state';

/** Whether the server supports voice calls. They can still be disabled in a channel: see `isCallsEnabled`. */
export const isCallsFeatureEnabled = (state: GlobalState): boolean =>
    getFeatureFlagValue(state, 'CallsMobile') === 'true';

/** The running calls by the ids of their channels. */
export const getCalls = (state: GlobalState) => state.entities.calls.calls;

/** The channel of the call that the user has joined on this device, or empty. */
export const getJoinedChannelId = (state: GlobalState): string => state.entities.calls.joined;

/** The call that the user has joined on this device. Undefined until the server's event about it arrives. */
export const getCurrentCall = (state: GlobalState): VoiceCall | undefined => getCalls(state)[getJoinedChannelId(state)];

/** The key with which `findStream` finds the shared screen's video, or empty. Stays set when the sharing ends. */
export const getScreenShareURL = (state: GlobalState): string => state.entities.calls.screenShareURL;

/** Whether calls are enabled in the current channel. */
export const isCallsEnabled = (state: GlobalState): boolean =>
    state.entities.calls.enabled[getCurrentChannelId(state)] === true;

/** Whether a participant is muted. For the signed-in user, it is the state of the microphone on this device. */
export const isParticipantMuted = (state: GlobalState, {id, muted}: CallParticipant): boolean =>
    id === getCurrentUserId(state) ? !state.entities.calls.isUnmuted : muted;
