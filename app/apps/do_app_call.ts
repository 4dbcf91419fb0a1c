import {callServer} from '@/actions/server_call';
import type {MessageId} from '@/i18n/messages';
import {cleanForm} from '@/model/apps/bindings';
import {makeCallErrorResponse} from '@/model/apps/calls';
import {AppCallResponseTypes, type AppCallType, AppCallTypes} from '@/model/apps/constants';
import type {AppCallRequest, AppCallResponse} from '@/model/apps/types';
import {commandFailureText, failureText} from '@/model/failure_text';
import {getFormatText} from '@/store/selectors/settings/format_text';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';

/*
 * This folder implements the apps framework. `doAppCall` sends every request to an app. run_binding.ts handles the
 * buttons and menu items of apps, and commands/ parses their slash commands.
 */

/** The checked response of an app, or an error response. */
export type AppCallResult = {data: AppCallResponse; error?: undefined} | {data?: undefined; error: AppCallResponse};

export const getErrorText = (state: GlobalState, {error}: AppCallResponse): string =>
    error || getFormatText(state)('apps.error.unknown');

const {OK, ERROR, FORM, NAVIGATE} = AppCallResponseTypes;

/** The schemes of links that apps may open. Others could start any program. */
const ALLOWED_LINKS = /^(?:\/|https?:|halvane:|mailto:|tel:)/i;

/** Returns the error message for a response that doesn't fit the call, or undefined. */
function getResponseError(
    {type, form, navigate_to_url}: AppCallResponse,
    callType: AppCallType,
): MessageId | undefined {
    switch (type || OK) {
        case OK:
            return undefined;
        case FORM:
            return form ? undefined : 'apps.error.responses.form.no_form';
        case NAVIGATE:
            if (!navigate_to_url) {
                return 'apps.error.responses.navigate.no_url';
            }
            if (callType !== AppCallTypes.SUBMIT) {
                return 'apps.error.responses.navigate.no_submit';
            }
            return ALLOWED_LINKS.test(navigate_to_url) ? undefined : 'mobile.link.error.text';
        default:
            return 'apps.error.responses.unknown_type';
    }
}

/** Calls an app and checks its response. Failed requests and faulty responses become error responses for the user. */
export const doAppCall =
    (request: AppCallRequest, callType: AppCallType): Thunk<Promise<AppCallResult>> =>
    async (dispatch, getState) => {
        const text = getFormatText(getState());
        const {data, error} = await dispatch(
            callServer(client => client.executeAppCall(request, callType), {report: false}),
        );
        if (!data) {
            const describe = callType === AppCallTypes.SUBMIT ? commandFailureText : failureText;
            return {
                error: makeCallErrorResponse(describe(text, error) || text('apps.error.responses.unexpected_error')),
            };
        }
        if (data.type === ERROR) {
            return {error: data};
        }
        const fault = getResponseError(data, callType);
        if (fault) {
            return {error: makeCallErrorResponse(text(fault, {type: data.type}))};
        }
        return {data: data.form ? {...data, form: cleanForm(data.form)} : data};
    };
