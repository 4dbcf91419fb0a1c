import {AppCallResponseTypes} from '@/model/apps/constants';
import type {AppCallResponse, AppFormRecord} from '@/model/apps/types';
import {getFormatText} from '@/store/selectors/settings/format_text';
import type {Thunk} from '@/store/store';
import {type AppCallResult, getErrorText} from './do_app_call';

export interface AnswerHandlers {
    /** Shows a text of the app. */
    showText: (text: string, answer: AppCallResponse) => unknown;
    showError: (text: string, answer: AppCallResponse) => unknown;
    openForm: (form: AppFormRecord) => unknown;
    openLink: (url: string) => unknown;
    /** Closes the screen that made the call, before a text or link is shown. Not called for another form or an error. */
    closeScreen?: () => unknown;
}

/** Calls the handler that matches the type of an app's response. A missing or unknown type is an error. */
export const handleAppAnswer =
    (
        {data, error}: AppCallResult,
        {showText, showError, openForm, openLink, closeScreen}: AnswerHandlers,
    ): Thunk<Promise<void>> =>
    async (_dispatch, getState) => {
        if (error) {
            await showError(getErrorText(getState(), error), error);
            return;
        }
        const {type = '', markdown, form, navigate_to_url} = data;
        if (type === AppCallResponseTypes.FORM && form) {
            await openForm(form);
        } else if (type === AppCallResponseTypes.NAVIGATE && navigate_to_url) {
            await closeScreen?.();
            await openLink(navigate_to_url);
        } else if (type === AppCallResponseTypes.OK) {
            await closeScreen?.();
            if (markdown) {
                await showText(markdown, data);
            }
        } else {
            await showError(getFormatText(getState())('apps.error.responses.unknown_type', {type}), data);
        }
    };
