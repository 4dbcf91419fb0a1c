import {MicrophoneError, type MicrophoneFault} from '@platform/microphone';
import type {MessageId} from '@/i18n/messages';
import type {Thunk} from '@/store/store';
import {joinedCallOf} from './join_and_leave_call';

export const muteMyself = (): Thunk => (_dispatch, _getState, services) => joinedCallOf(services).client?.mute();

const MICROPHONE_FAULTS: Record<MicrophoneFault, MessageId> = {
    insecure: 'mobile.calls.microphone_insecure',
    refused: 'mobile.calls.microphone_refused',
    missing: 'mobile.calls.microphone_missing',
};

/** Switches the microphone on. Tells the user if there is none, or if the app may not use it. */
export const unmuteMyself = (): Thunk<Promise<void>> => async (_dispatch, _getState, services) => {
    const {client} = joinedCallOf(services);
    try {
        await client?.unmute();
    } catch (error) {
        // The user can answer the browser's question after leaving the call.
        if (client === joinedCallOf(services).client) {
            services.tell(MICROPHONE_FAULTS[error instanceof MicrophoneError ? error.fault : 'missing']);
        }
    }
};
