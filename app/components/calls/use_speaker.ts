import {useEffect, useState} from 'react';
import {AppEventEmitter} from '@/model/events';
import {useSelector} from '@/store/react';
import {getCalls, isParticipantMuted} from '@/store/selectors/calls';

/**
 * The id of the participant who started to talk last, of those who are still talking. The server reports only changes, so
 * `firstId` names the one who is already talking.
 */
export function useSpeaker(channelId: string, firstId?: string): string | undefined {
    const [talkingIds, setTalkingIds] = useState<readonly string[]>(firstId ? [firstId] : []);
    useEffect(() => {
        const setTalking = (isTalking: boolean) => (event: {channelId: string; userId: string}) => {
            if (event.channelId === channelId) {
                setTalkingIds(ids => {
                    const others = ids.filter(id => id !== event.userId);
                    return isTalking ? [...others, event.userId] : others;
                });
            }
        };
        const stopOn = AppEventEmitter.on('custom_com.halvane.calls_user_voice_on', setTalking(true));
        const stopOff = AppEventEmitter.on('custom_com.halvane.calls_user_voice_off', setTalking(false));
        return () => {
            stopOn();
            stopOff();
            // A lost connection ends the call, and the device misses who stops talking.
            setTalkingIds([]);
        };
    }, [channelId]);
    return useSelector(state =>
        talkingIds.findLast(id => {
            const participant = getCalls(state)[channelId]?.participants[id];
            // The "voice off" event may have been missed.
            return participant !== undefined && !isParticipantMuted(state, participant);
        }),
    );
}
