import {useState} from 'react';
import {channelTimezones, memberCountsByGroup} from '@/actions/channels/channel_stats';
import {alertSlashCommandFailed} from '@/actions/drafts/composer_alerts';
import {sendDraft} from '@/actions/drafts/send_draft';
import {askForNotifications} from '@/actions/server/device';
import {useBackgroundLoad} from '@/hooks/use_load';
import {isSendable} from '@/model/composer/plan_send';
import type {DraftFile, DraftTarget} from '@/model/drafts';
import {useDispatch, useSelector} from '@/store/react';
import {asksAboutGroups, asksWithTimezones, getMaxMessageLength} from '@/store/selectors/drafts';
import {isTimezoneEnabled} from '@/store/selectors/settings/timezone';
import type {Thunk} from '@/store/store';
import {type DraftText, useDraftSelector} from './use_draft_text';

/**
 * Sends a draft. Then shows an alert if a slash command failed, or else may ask the user to allow notifications. A
 * single action, so that neither follows if the user signs out in the meantime.
 */
const send =
    (target: DraftTarget, text: string): Thunk<Promise<void>> =>
    async dispatch => {
        const error = await dispatch(sendDraft(target, text));
        if (error) {
            dispatch(alertSlashCommandFailed(error));
        } else {
            // Asks users who did not answer at the sign-in. The timeout lets the browser show the message first.
            setTimeout(() => dispatch(askForNotifications()));
        }
    };

/** Returns whether the message can be sent now, and a function that sends it. */
export function useSendMessage(target: DraftTarget, draft: DraftText, files: DraftFile[]) {
    const dispatch = useDispatch();
    const [isSending, setSending] = useState(false);
    const maxLength = useSelector(getMaxMessageLength);
    // Before a message notifies many users, the app asks. On a slow line, it would ask late if it loaded this only then.
    const {channelId} = target;
    const needsTimezones = useSelector(state => asksWithTimezones(state, channelId));
    const needsGroups = useSelector(state => asksAboutGroups(state, channelId));
    const hasTimezones = useSelector(isTimezoneEnabled);
    useBackgroundLoad(needsTimezones ? channelTimezones(channelId) : undefined);
    useBackgroundLoad(needsGroups ? memberCountsByGroup(channelId, hasTimezones) : undefined);
    const isComplete = (text: string) => isSendable(text, files, maxLength);
    const canSubmit = useDraftSelector(draft, isComplete) && !isSending;

    const handleSendMessage = async () => {
        // The button may not show the last letters yet.
        if (isSending || !isComplete(draft.getValue())) {
            return;
        }
        setSending(true);
        try {
            await dispatch(send(target, draft.getValue()));
        } finally {
            setSending(false);
        }
    };
    return {canSubmit, handleSendMessage};
}
