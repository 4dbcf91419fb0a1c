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

/** Tells an app which of its offers is used, and where the user is. */
export const createCallContext = (
    {app_id, location}: Pick<AppBindingRecord, 'app_id' | 'location'>,
    place: Place,
): AppContext => ({app_id, location, ...place});

/** What the call says itself of how much the app is to be told goes before `expand`. */
export const createCallRequest = (
    call: AppCallRecord,
    context: AppContext,
    {expand, ...details}: Omit<AppCallRequest, 'path' | 'context'> = {},
): AppCallRequest => ({...call, context, ...details, expand: {...expand, ...call.expand}});

/** A form may have a call of its own for what was filled in. */
export const getCall = ({form, call}: Pick<AppBindingRecord, 'form' | 'call'>): AppCallRecord | undefined =>
    form?.call ?? call;

export const makeCallErrorResponse = (error: string): AppCallResponse => ({type: AppCallResponseTypes.ERROR, error});

/** Whether choosing the option says anything. */
export const filterEmptyOptions = ({value}: Partial<AppSelectOption>): boolean => /[^ \t]/.test(value ?? '');
