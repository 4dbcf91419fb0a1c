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

/** Returns the context of an app call, which consists of the binding that was used and the place. */
export const createCallContext = (
    {app_id, location}: Pick<AppBindingRecord, 'app_id' | 'location'>,
    place: Place,
): AppContext => ({app_id, location, ...place});

/** Adds a context and details to a call. Its own expand levels override those of the details. */
export const createCallRequest = (
    call: AppCallRecord,
    context: AppContext,
    {expand, ...details}: Omit<AppCallRequest, 'path' | 'context'> = {},
): AppCallRequest => ({...call, context, ...details, expand: {...expand, ...call.expand}});

/** Returns the call of a binding's form or, without one, of the binding itself. */
export const getCall = ({form, call}: Pick<AppBindingRecord, 'form' | 'call'>): AppCallRecord | undefined =>
    form?.call ?? call;

export const makeCallErrorResponse = (error: string): AppCallResponse => ({type: AppCallResponseTypes.ERROR, error});

/** Whether the value of an option has more than blanks. Used to filter out empty options. */
export const filterEmptyOptions = ({value}: Partial<AppSelectOption>): boolean => /[^ \t]/.test(value ?? '');
