import type {AppCallRequest, AppFormRecord} from '@/model/apps/types';
import type {Thunk} from '@/store/store';

/**
 * Opens the form of an app, above any other form. Submitting it sends the form's own call, or else `call`, in the
 * context of `call`.
 */
export const showAppForm =
    (form: AppFormRecord, call: AppCallRequest): Thunk =>
    (_dispatch, _getState, {openScreen}) =>
        openScreen('AppForm', {form, call}, {title: form.title, opensAgain: true});
