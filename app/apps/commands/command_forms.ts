/*
 * Gets the form that describes a command's arguments, from the store if it is there and otherwise
 * from the app. `getForm` is the entry that stores what it fetches, while `fetchForm` asks the app
 * each time. Failures come back as an `error` text in the result.
 */
import {askApp} from '@/apps/ask_app';
import {getErrorText} from '@/apps/do_app_call';
import {createCallRequest} from '@/model/apps/calls';
import {AppCallTypes} from '@/model/apps/constants';
import type {AppBindingRecord} from '@/model/apps/types';
import {getAppCommandForm, getAppRHSCommandForm} from '@/store/selectors/apps';
import {getFormatText} from '@/store/selectors/settings/format_text';
import type {Thunk} from '@/store/store';
import {type CommandPlace, getAppContext, hasThreadBindings} from './command_place';
import type {FormResult} from './parsed_command';

/** Asks the app for the form of a command. */
export const fetchForm =
    (binding: AppBindingRecord, place: CommandPlace): Thunk<Promise<FormResult>> =>
    async (dispatch, getState) => {
        const state = getState();
        if (!binding.call) {
            return {error: getFormatText(state)('apps.error.parser.missing_call')};
        }
        const request = createCallRequest(binding.call, getAppContext(state, place, binding));
        const {data, error} = await dispatch(askApp(request, AppCallTypes.FORM));
        return error ? {error: getErrorText(state, error)} : {form: data.form};
    };

/**
 * Returns the form of a command from the store, or asks the app for it. The store keeps it until the app's bindings
 * change.
 */
export const getForm =
    (path: string, binding: AppBindingRecord, place: CommandPlace): Thunk<Promise<FormResult>> =>
    async (dispatch, getState) => {
        // Decided once, before the request, so that the form is stored on the same side, thread or
        // channel, where it was looked up.
        const isThread = hasThreadBindings(getState(), place);
        // The request tells the app the channel and thread, so both are part of the key. With
        // channel `c` and path `p`, it is `c--p` outside a thread and `c-r-p` in thread `r`.
        const location = `${place.channelId}-${place.rootId}-${path}`;
        const stored = (isThread ? getAppRHSCommandForm : getAppCommandForm)(getState(), location);
        if (stored) {
            return {form: stored};
        }
        const result = await dispatch(fetchForm(binding, place));
        // An error is not stored, so the next call asks the app again.
        if (result.form) {
            const type = isThread ? 'RECEIVED_APP_RHS_COMMAND_FORM' : 'RECEIVED_APP_COMMAND_FORM';
            dispatch({type, data: {form: result.form, location}});
        }
        return result;
    };
