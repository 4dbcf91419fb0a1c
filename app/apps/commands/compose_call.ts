import {createCallRequest} from '@/model/apps/calls';
import type {AppCallRequest, AppFieldRecord} from '@/model/apps/types';
import {getFormatText} from '@/store/selectors/settings/format_text';
import type {Thunk} from '@/store/store';
import {type CommandPlace, getAppContext} from './command_place';
import {addDefaultAndReadOnlyValues} from './defaults';
import {expandOptions} from './expand_options';
import {parseCommand} from './parse_command';
import {ParseState} from './parse_state';
import type {ParsedCommand} from './parsed_command';

export type ComposedCall = {call: AppCallRequest; errorMessage?: undefined} | {call?: undefined; errorMessage: string};

/** Returns the command's required fields that have no value. */
export const getMissingFields = ({form, values}: ParsedCommand): AppFieldRecord[] =>
    form?.fields?.filter(({name, is_required}) => is_required && !values[name]) ?? [];

/** Turns a parsed command into an app call, even if required fields have no value. */
export const composeCallFromParsed =
    (parsed: ParsedCommand, place: CommandPlace): Thunk<Promise<ComposedCall>> =>
    async (dispatch, getState) => {
        const {binding, form, command} = parsed;
        const text = getFormatText(getState());
        if (!binding) {
            return {errorMessage: text('apps.error.parser.missing_binding')};
        }
        const call = form?.call ?? binding.call;
        if (!call) {
            return {errorMessage: text('apps.error.parser.missing_call')};
        }
        const expanded = await dispatch(expandOptions(parsed, place.teamId));
        if (expanded.errorMessage !== undefined) {
            return {errorMessage: expanded.errorMessage};
        }
        const context = getAppContext(getState(), place, binding);
        return {call: createCallRequest(call, context, {values: expanded.values, raw_command: command})};
    };

/** Turns a finished command into an app call, or into an error message for the user. */
export const composeCallFromCommand =
    (command: string, place: CommandPlace): Thunk<Promise<ComposedCall>> =>
    async (dispatch, getState) => {
        // Pasted commands can end in a line break, which would belong to the last word.
        const parsed = await dispatch(parseCommand(command.replace(/\n+$/, ''), place));
        const text = getFormatText(getState());
        if (parsed.state === ParseState.Error) {
            return {errorMessage: text('apps.error.parser', {error: parsed.error})};
        }
        await dispatch(addDefaultAndReadOnlyValues(parsed));
        const missing = getMissingFields(parsed);
        if (missing.length) {
            const fieldName = missing.map(({label, name}) => label || name);
            return {errorMessage: text('apps.error.command.field_missing', {fieldName})};
        }
        return dispatch(composeCallFromParsed(parsed, place));
    };
