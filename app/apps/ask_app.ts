import type {MessageId} from '@/i18n/messages';
import {filterEmptyOptions, makeCallErrorResponse} from '@/model/apps/calls';
import {AppCallResponseTypes, AppCallTypes} from '@/model/apps/constants';
import type {AppCallRequest, AppSelectOption} from '@/model/apps/types';
import {getFormatText} from '@/store/selectors/settings/format_text';
import type {Thunk} from '@/store/store';
import {type AppCallResult, doAppCall, getErrorText} from './do_app_call';

/** What a call has to be answered with. */
const WANTED = {
    [AppCallTypes.FORM]: AppCallResponseTypes.FORM,
    [AppCallTypes.LOOKUP]: AppCallResponseTypes.OK,
};

/** Asks an app for something. `pretext` stands around our own words for an answer that is something else. */
export const askApp =
    (request: AppCallRequest, callType: keyof typeof WANTED, pretext?: MessageId): Thunk<Promise<AppCallResult>> =>
    async (dispatch, getState) => {
        const result = await dispatch(doAppCall(request, callType));
        const type = result.data?.type || AppCallResponseTypes.OK;
        if (result.error || type === WANTED[callType]) {
            return result;
        }
        const text = getFormatText(getState());
        const details = text('apps.error.responses.unexpected_type', {type});
        return {error: makeCallErrorResponse(pretext ? text(pretext, {details}) : details)};
    };

/** What may be chosen in a field whose options the app has. */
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
