import {AppCallResponseTypes} from '@/model/apps/constants';
import type {AppCallResponse, AppFormRecord} from '@/model/apps/types';
import {getFormatText} from '@/store/selectors/settings/format_text';
import type {Thunk} from '@/store/store';
import {type AppCallResult, getErrorText} from './do_app_call';

export interface AnswerHandlers {
    /** The app has something to tell. */
    say: (text: string, answer: AppCallResponse) => unknown;
    fail: (text: string, answer: AppCallResponse) => unknown;
    openForm: (form: AppFormRecord) => unknown;
    follow: (url: string) => unknown;
    /** The call is done with: closes what it was made from, before a text is shown or a link followed. */
    leave?: () => unknown;
}

/** Does what an app's answer to a submission asks for, each in the caller's way. */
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
