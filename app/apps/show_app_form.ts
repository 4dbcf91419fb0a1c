import type {AppCallRequest, AppFormRecord} from '@/model/apps/types';
import type {Thunk} from '@/store/store';

/** Opens the form of an app. The call is sent when the user submits the form. */
export const showAppForm =
    (form: AppFormRecord, call: AppCallRequest): Thunk =>
    (_dispatch, _getState, {openScreen}) =>
        openScreen('AppForm', {form, call}, {title: form.title});
