import type {MessageId} from '@/i18n/messages';
import {filterEmptyOptions, makeCallErrorResponse} from '@/model/apps/calls';
import {AppCallResponseTypes, AppCallTypes} from '@/model/apps/constants';
import type {AppCallRequest, AppSelectOption} from '@/model/apps/types';
import {getFormatText} from '@/store/selectors/settings/format_text';
import type {Thunk} from '@/store/store';
import {type AppCallResult, doAppCall, getErrorText} from './do_app_call';

/** The expected response type of each call type. */
const EXPECTED_TYPES = {
    [AppCallTypes.FORM]: AppCallResponseTypes.FORM,
    [AppCallTypes.LOOKUP]: AppCallResponseTypes.OK,
};

/**
 * Calls an app that must respond with a form or with options. Any other response becomes an error. `pretext` is a text
 * for its message, with the placeholder `{details}` for the reason.
 */
export const askApp =
    (
        request: AppCallRequest,
        callType: keyof typeof EXPECTED_TYPES,
        pretext?: MessageId,
    ): Thunk<Promise<AppCallResult>> =>
    async (dispatch, getState) => {
        const result = await dispatch(doAppCall(request, callType));
        const type = result.data?.type || AppCallResponseTypes.OK;
        if (result.error || type === EXPECTED_TYPES[callType]) {
            return result;
        }
        const text = getFormatText(getState());
        const details = text('apps.error.responses.unexpected_type', {type});
        return {error: makeCallErrorResponse(pretext ? text(pretext, {details}) : details)};
    };

/** Fetches the options of a dynamic select. Leaves out options with an empty value. */
export const fetchOptions =
    (
        request: AppCallRequest,
    ): Thunk<Promise<{data: AppSelectOption[]; error?: undefined} | {data?: undefined; error: string}>> =>
    async (dispatch, getState) => {
        const {data, error} = await dispatch(askApp(request, AppCallTypes.LOOKUP));
        return error
            ? {error: getErrorText(getState(), error)}
            : {data: (data.data?.items ?? []).filter(filterEmptyOptions)};
    };
