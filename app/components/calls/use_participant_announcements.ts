/*
 * Compares the participants of the current call before and after a change in the store, and reads
 * out the differences by name. An effect keeps the last call it saw in a ref and works out which
 * ids were added or removed. It hands them to an effect event, which loads a missing profile
 * before it looks up the name.
 */
import {useEffect, useEffectEvent, useRef} from 'react';
import {getMissingProfilesByIds} from '@/actions/users/profiles';
import type {MessageId} from '@/i18n/messages';
import {useText} from '@/i18n/use_text';
import {announce} from '@/navigation/announcer';
import {useSelector, useStore} from '@/store/react';
import {getCurrentCall} from '@/store/selectors/calls';
import {getCurrentUserId} from '@/store/selectors/current';
import {getDisplayName} from '@/store/selectors/users/users';

/** Lets screen readers read out who else joins or leaves the call that the user is in. */
export function useParticipantAnnouncements(): void {
    const text = useText();
    const {dispatch, getState} = useStore();
    const call = useSelector(getCurrentCall);
    const previousCall = useRef(call);
    // As an effect event, it can use the latest `text` without making the effect below run again.
    const announceChange = useEffectEvent(async (userId: string, message: MessageId) => {
        // Someone who just joined may not be in the store yet, so the name is read after this.
        await dispatch(getMissingProfilesByIds([userId]));
        announce(text(message, {name: getDisplayName(getState(), userId)}));
    });
    useEffect(() => {
        const previous = previousCall.current;
        previousCall.current = call;
        // When the user has just joined or switched calls there is nothing to compare with, so the
        // people already there are not read out.
        if (!call || call.channelId !== previous?.channelId) {
            return;
        }
        const myId = getCurrentUserId(getState());
        const announceMissing = (ids: object, present: object, message: MessageId) => {
            for (const id of Object.keys(ids)) {
                if (!(id in present) && id !== myId) {
                    announceChange(id, message);
                }
            }
        };
        announceMissing(call.participants, previous.participants, 'mobile.calls.participant_joined');
        // The same check with the sides swapped. From {ada, ben} to {ben, gil}, the line above
        // announces gil and this one ada.
        announceMissing(previous.participants, call.participants, 'mobile.calls.participant_left');
    }, [call, getState]);
}
