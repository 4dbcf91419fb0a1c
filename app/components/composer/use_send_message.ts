import {useState} from 'react';
import {alertSlashCommandFailed} from '@/actions/drafts/composer_alerts';
import {sendDraft} from '@/actions/drafts/send_draft';
import {askForNotifications} from '@/actions/server/device';
import {isSendable} from '@/model/composer/plan_send';
import type {DraftFile, DraftTarget} from '@/model/drafts';
import {useDispatch, useSelector} from '@/store/react';
import {getMaxMessageLength} from '@/store/selectors/drafts';
import {type DraftText, useDraftSelector} from './use_draft_text';

/**
 * Returns whether the message can be sent now, and a function that sends it. Afterwards, the function shows an alert if
 * a slash command failed, or else may ask the user to allow notifications.
 */
export function useSendMessage(target: DraftTarget, draft: DraftText, files: DraftFile[]) {
    const dispatch = useDispatch();
    const [isSending, setSending] = useState(false);
    const maxLength = useSelector(getMaxMessageLength);
    const isComplete = useDraftSelector(draft, text => isSendable(text, files, maxLength));
    const canSubmit = isComplete && !isSending;

    const handleSendMessage = async () => {
        if (!canSubmit) {
            return;
        }
        draft.save();
        setSending(true);
        try {
            const error = await dispatch(sendDraft(target, draft.getValue()));
            if (error) {
                dispatch(alertSlashCommandFailed(error));
            } else {
                // Now the user expects an answer. The timeout lets the browser show the message first.
                setTimeout(() => dispatch(askForNotifications()));
            }
        } finally {
            setSending(false);
        }
    };
    return {canSubmit, handleSendMessage};
}
