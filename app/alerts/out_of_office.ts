import type {FormatText} from '@/i18n/use_text';
import {askToLeaveOutOfOffice, type ChosenStatus} from '@/model/users/out_of_office';
import {ask} from './alerts';

/** Another status ends the automatic replies of somebody who is out of office. */
export const confirmOutOfOfficeDisabled = (text: FormatText, status: ChosenStatus): Promise<boolean> =>
    ask(askToLeaveOutOfOffice(text, status));
