import type {CallParticipant, VoiceCall} from '@/model/calls';
import {getFeatureFlagValue} from '@/store/selectors/config';
import {getCurrentChannelId, getCurrentUserId} from '@/store/selectors/current';
import type {GlobalState} from '@/store/state';

/** Whether the server has voice calls. */
export const hasCalls = (state: GlobalState): boolean => getFeatureFlagValue(state, 'CallsMobile') === 'true';

export const getCalls = (state: GlobalState) => state.entities.calls.calls;

/** The channel of the call that the user has joined on this device, or empty. */
export const getJoinedChannelId = (state: GlobalState): string => state.entities.calls.joined;

/** The call that the user has joined on this device. Undefined until the server's event about it arrives. */
export const getCurrentCall = (state: GlobalState): VoiceCall | undefined => getCalls(state)[getJoinedChannelId(state)];

export const getScreenShareURL = (state: GlobalState): string => state.entities.calls.screenShareURL;

/** Whether calls are enabled in the current channel. */
export const isCallsEnabled = (state: GlobalState): boolean =>
    state.entities.calls.enabled[getCurrentChannelId(state)] === true;

/** Whether a participant is muted. For the user, the microphone decides, not the server's delayed event. */
export const isMuted = (state: GlobalState, {id, muted}: CallParticipant): boolean =>
    id === getCurrentUserId(state) ? !state.entities.calls.isUnmuted : muted;
