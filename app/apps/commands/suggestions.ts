/*
 * Works out how a half-typed app command can continue. The text is parsed first, and the parser's
 * state then decides between an error message, sub-commands, values of a field and names of flags.
 * An empty result is replaced by a message unless the command could already run. At the end each
 * suggestion is joined to the part of the command before the unfinished word, so the functions
 * that build them deal with that word alone.
 */
import {COMMAND_SUGGESTION_ERROR} from '@/model/apps/constants';
import type {AppFieldRecord} from '@/model/apps/types';
import type {CommandSuggestion} from '@/model/integrations';
import {getFormatText} from '@/store/selectors/settings/format_text';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import type {CommandPlace} from './command_place';
import {getMissingFields} from './compose_call';
import {createSuggestion} from './create_suggestion';
import {parseCommand} from './parse_command';
import {ParseState} from './parse_state';
import type {ParsedCommand} from './parsed_command';
import {getValueSuggestions} from './value_suggestions';
import {EM_DASH, getTypedFields, startsWith} from './words';

/** The sub-commands that start with the word being typed. */
const getCommandSuggestions = ({binding, incomplete}: ParsedCommand): CommandSuggestion[] =>
    (binding?.bindings ?? [])
        .filter(({label}) => startsWith(label, incomplete))
        .map(({label, description, hint, icon}) =>
            createSuggestion({
                Complete: label,
                Suggestion: label,
                Description: description,
                Hint: hint,
                IconData: icon,
            }),
        );

/**
 * Offers the flags whose label starts with the typed word. Fields without a label can't be named,
 * and fields that already have a value are left out, so a flag isn't offered twice.
 */
function getFlagNameSuggestions(parsed: ParsedCommand): CommandSuggestion[] {
    const {form, binding, values, command, incomplete, incompleteStart} = parsed;
    // The user may have typed up to two dashes already.
    const before = command.slice(1, incompleteStart);
    // The pattern also matches no dash at all, so there is a match for any text, and the count is
    // 0, 1 or 2.
    const typedDashes = /-{0,2}$/.exec(before)?.[0].length;
    // Adds only the dashes that are still lacking: after one dash the prefix is a single dash,
    // after two it is empty. An em dash stands for both, so nothing is added after it.
    const prefix = before.endsWith(EM_DASH) ? '' : '--'.slice(typedDashes);
    return getTypedFields(form)
        .filter(({name, label}) => label && startsWith(label, incomplete) && !values[name])
        .map(({label, description, hint}) =>
            createSuggestion({
                Complete: prefix + label,
                Suggestion: `--${label}`,
                Description: description,
                Hint: hint,
                IconData: binding?.icon,
            }),
        );
}

/** The opening delimiter of the value in each state in which a value is typed. */
const DELIMITERS: Partial<Record<ParseState, string>> = {
    [ParseState.FlagValueSeparator]: '',
    [ParseState.NonspaceValue]: '',
    [ParseState.EndValue]: '',
    [ParseState.Rest]: '',
    [ParseState.QuotedValue]: '"',
    [ParseState.EndQuotedValue]: '"',
    [ParseState.TickValue]: '`',
    [ParseState.EndTickedValue]: '`',
};

/** The field whose value the user is typing, or would type next without a flag. */
function getCurrentField({state, form, field, position}: ParsedCommand): AppFieldRecord | undefined {
    // At the start of a parameter no field is chosen yet, so the field that follows the current
    // position is taken. If there is none, the caller offers flags.
    if (state === ParseState.StartParameter) {
        return getTypedFields(form).find(next => next.position === position + 1);
    }
    // Compares with undefined because an empty delimiter is a valid entry: it marks an unquoted
    // value. A truth test would lose the field in those states.
    return DELIMITERS[state] === undefined ? undefined : field;
}

const getParameterSuggestions =
    (parsed: ParsedCommand, place: CommandPlace): Thunk<Promise<CommandSuggestion[]>> =>
    async dispatch => {
        const {state} = parsed;
        const field = getCurrentField(parsed);
        if (field) {
            // StartParameter has no entry in the table, so its value begins without a delimiter.
            return dispatch(getValueSuggestions({parsed, field, place, delimiter: DELIMITERS[state] ?? ''}));
        }
        // Reached without a field. Flag names fit only where a parameter can begin or a flag is
        // being typed; in other states the list stays empty and the caller decides whether that
        // needs a message.
        return state === ParseState.StartParameter || state === ParseState.Flag ? getFlagNameSuggestions(parsed) : [];
    };

/**
 * States in which no word, flag or quoted value is left half-typed. A state that is not listed
 * here keeps the command from counting as runnable.
 */
const COMPLETE_STATES: ParseState[] = [
    ParseState.EndCommand,
    ParseState.CommandSeparator,
    ParseState.StartParameter,
    ParseState.ParameterSeparator,
    ParseState.EndValue,
];

/** Whether the command has all required values and could run. */
function isExecutable(parsed: ParsedCommand): boolean {
    const {state, form, binding, field, values} = parsed;
    // The call may come from the form, the binding or the binding's own form. A missing field that
    // carries a value of its own doesn't block the command. After a finished value, that value
    // must also have been stored under its field's name.
    return (
        COMPLETE_STATES.includes(state) &&
        Boolean(form?.call ?? binding?.call ?? binding?.form?.call) &&
        getMissingFields(parsed).every(({value}) => value) &&
        (state !== ParseState.EndValue || (field !== undefined && field.name in values))
    );
}

const getErrorSuggestion = (state: GlobalState, {error}: ParsedCommand): CommandSuggestion[] => [
    createSuggestion({
        Hint: getFormatText(state)('apps.suggestion.errors.parser_error'),
        Description: error,
        IconData: COMMAND_SUGGESTION_ERROR,
    }),
];

const getNoMatchingSuggestion = (state: GlobalState): CommandSuggestion[] => [
    createSuggestion({
        Hint: getFormatText(state)('apps.suggestion.no_suggestion'),
        IconData: COMMAND_SUGGESTION_ERROR,
    }),
];

/**
 * Replaces the unfinished part of the command by the suggestion, so that the suggestion completes the whole command.
 */
function decorateSuggestionComplete(parsed: ParsedCommand, suggestion: CommandSuggestion): CommandSuggestion {
    const {command, incompleteStart} = parsed;
    const {Complete} = suggestion;
    // Drops the leading slash and keeps the text up to the unfinished word. For /garden wa with
    // the word starting at 8, the slice is garden with its space, and water completes it to garden
    // water. If Complete is empty, the slice ends one character earlier, so the space before the
    // word goes too.
    return {...suggestion, Complete: command.slice(1, incompleteStart - (Complete ? 0 : 1)) + Complete};
}

/**
 * Suggests how to continue a command. Empty if the command can run and nothing can follow. If it is faulty or nothing
 * matches, the only suggestion says so.
 */
export const getSuggestions =
    (text: string, place: CommandPlace): Thunk<Promise<CommandSuggestion[]>> =>
    async (dispatch, getState) => {
        const parsed = await dispatch(parseCommand(text, place, true));
        let suggestions: CommandSuggestion[];
        if (parsed.state === ParseState.Error) {
            suggestions = getErrorSuggestion(getState(), parsed);
        } else if (parsed.state === ParseState.Command) {
            suggestions = getCommandSuggestions(parsed);
        } else {
            suggestions = await dispatch(getParameterSuggestions(parsed, place));
        }
        // An empty list is left empty only for a runnable command, since there it means that
        // nothing more is needed.
        if (!suggestions.length && !isExecutable(parsed)) {
            suggestions = getNoMatchingSuggestion(getState());
        }
        // Messages pass through here as well. Their Complete is empty, so they yield the command
        // without its unfinished word.
        return suggestions.map(suggestion => decorateSuggestionComplete(parsed, suggestion));
    };
