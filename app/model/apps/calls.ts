import {AppCallResponseTypes} from './constants';
import type {
    AppBindingRecord,
    AppCallRecord,
    AppCallRequest,
    AppCallResponse,
    AppContext,
    AppSelectOption,
} from './types';

type Place = Omit<AppContext, 'app_id' | 'location' | 'user_agent'>;

/** The context of an app call: the binding that was used, and the place where. */
export const createCallContext = (
    {app_id, location}: Pick<AppBindingRecord, 'app_id' | 'location'>,
    place: Place,
): AppContext => ({app_id, location, ...place});

/** The expand levels of the call itself override those of the options. */
export const createCallRequest = (
    call: AppCallRecord,
    context: AppContext,
    {expand, ...details}: Omit<AppCallRequest, 'path' | 'context'> = {},
): AppCallRequest => ({...call, context, ...details, expand: {...expand, ...call.expand}});

/** The call of a binding, which its form can replace. */
export const getCall = ({form, call}: Pick<AppBindingRecord, 'form' | 'call'>): AppCallRecord | undefined =>
    form?.call ?? call;

export const makeCallErrorResponse = (error: string): AppCallResponse => ({type: AppCallResponseTypes.ERROR, error});

/** Whether an option has a value. */
export const filterEmptyOptions = ({value}: Partial<AppSelectOption>): boolean => /[^ \t]/.test(value ?? '');
