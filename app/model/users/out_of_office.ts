import type {FormatText} from '@/i18n/use_text';
import type {Question} from '@/services';

export type ChosenStatus = 'online' | 'away' | 'dnd' | 'offline';

/** Returns the question to ask before a new status ends the out-of-office replies. */
export const askToLeaveOutOfOffice = (text: FormatText, status: ChosenStatus): Question => ({
    title: 'mobile.reset_status.title_ooo',
    text: `modal.manual_status.auto_responder.message_${status}`,
    accept: 'mobile.reset_status.alert_ok',
    decline: 'mobile.reset_status.alert_cancel',
    values: {status: text(`mobile.set_status.${status}`)},
});
