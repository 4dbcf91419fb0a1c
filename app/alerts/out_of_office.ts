import type {FormatText} from '@/i18n/use_text';
import {askToLeaveOutOfOffice, type ChosenStatus} from '@/model/users/out_of_office';
import {ask} from './alerts';

/** Asks before a change of status ends the user's automatic replies. Resolves to whether the user agrees. */
export const confirmOutOfOfficeDisabled = (text: FormatText, status: ChosenStatus): Promise<boolean> =>
    ask(askToLeaveOutOfOffice(text, status));
