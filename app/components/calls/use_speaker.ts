import {useEffect, useState} from 'react';
import {AppEventEmitter} from '@/model/events';
import {useSelector, useStore} from '@/store/react';
import {getCalls, isParticipantMuted} from '@/store/selectors/calls';

/**
 * The id of the participant who started to talk last. Undefined once this one stops or is muted, even if others still
 * talk.
 */
export function useSpeaker(channelId: string): string | undefined {
    const {getState} = useStore();
    const [speakerId, setSpeakerId] = useState('');
    useEffect(
        () =>
            AppEventEmitter.on('custom_com.halvane.calls_user_voice_on', event => {
                const isParticipant = getCalls(getState())[channelId]?.participants[event.userId] !== undefined;
                if (event.channelId === channelId && isParticipant) {
                    setSpeakerId(event.userId);
                }
            }),
        [channelId, getState],
    );
    useEffect(
        () =>
            AppEventEmitter.on('custom_com.halvane.calls_user_voice_off', event => {
                if (event.channelId === channelId) {
                    setSpeakerId(current => (current === event.userId ? '' : current));
                }
            }),
        [channelId],
    );
    // The "voice off" event may have been missed.
    const isHeard = useSelector(state => {
        const participant = getCalls(state)[channelId]?.participants[speakerId];
        return participant !== undefined && !isParticipantMuted(state, participant);
    });
    return isHeard ? speakerId : undefined;
}
