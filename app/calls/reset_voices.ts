import {getCurrentCall} from '@/store/selectors/calls';
import type {Thunk} from '@/store/store';

/** Reports that nobody in the joined call is talking. Called after missed events, which may have reported it. */
export const resetVoices =
    (): Thunk =>
    (_dispatch, getState, {events}) => {
        const {channelId = '', participants = {}} = getCurrentCall(getState()) ?? {};
        for (const userId of Object.keys(participants)) {
            events.emit('custom_com.halvane.calls_user_voice_off', {channelId, userId});
        }
    };
