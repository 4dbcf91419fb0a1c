import type {FormatText} from '@/i18n/use_text';
import {askToLeaveOutOfOffice, type ChosenStatus} from '@/model/users/out_of_office';
import {ask} from './alerts';

/** Asks whether the change to `status` may end the user's automatic replies. Doesn't check whether they are on. */
export const confirmOutOfOfficeDisabled = (text: FormatText, status: ChosenStatus): Promise<boolean> =>
    ask(askToLeaveOutOfOffice(text, status));
