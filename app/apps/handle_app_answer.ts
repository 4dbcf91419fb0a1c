import {AppCallResponseTypes} from '@/model/apps/constants';
import type {AppCallResponse, AppFormRecord} from '@/model/apps/types';
import {getFormatText} from '@/store/selectors/settings/format_text';
import type {Thunk} from '@/store/store';
import {type AppCallResult, getErrorText} from './do_app_call';

export interface AnswerHandlers {
    /** Shows a text of the app. */
    say: (text: string, answer: AppCallResponse) => unknown;
    fail: (text: string, answer: AppCallResponse) => unknown;
    openForm: (form: AppFormRecord) => unknown;
    follow: (url: string) => unknown;
    /** Closes the screen that made the call, before a text is shown or a link is followed. */
    leave?: () => unknown;
}

/** Passes the answer to a submission to the matching handler. */
export const handleAppAnswer =
    ({data, error}: AppCallResult, {say, fail, openForm, follow, leave}: AnswerHandlers): Thunk<Promise<void>> =>
    async (_dispatch, getState) => {
        if (error) {
            await fail(getErrorText(getState(), error), error);
            return;
        }
        const {type = '', markdown, form, navigate_to_url} = data;
        if (type === AppCallResponseTypes.FORM && form) {
            await openForm(form);
        } else if (type === AppCallResponseTypes.NAVIGATE && navigate_to_url) {
            await leave?.();
            await follow(navigate_to_url);
        } else if (type === AppCallResponseTypes.OK) {
            await leave?.();
            if (markdown) {
                await say(markdown, data);
            }
        } else {
            await fail(getFormatText(getState())('apps.error.responses.unknown_type', {type}), data);
        }
    };
