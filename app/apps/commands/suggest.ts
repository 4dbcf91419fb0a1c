/*
 * Works out how a command line may go on while it is being typed. The line is parsed as
 * unfinished, and the state in which the parser stops decides whether subcommands, values, flags
 * or an error are offered. Those rows cover only the token being typed; at the end, each is
 * widened to the whole line without its slash. An empty list gets a row saying so, unless the line
 * can already be run.
 */
import type {AppFieldRecord} from '@/model/apps/types';
import type {CommandSuggestion} from '@/model/integrations';
import {getFormatText} from '@/store/selectors/settings/format_text';
import type {Thunk} from '@/store/store';
import type {CommandPlace} from './command_place';
import {getMissingFields} from './compose_call';
import {parseCommand} from './parse_command';
import {ParseState} from './parse_state';
import type {ParsedCommand} from './parsed_command';
import {suggestValues} from './suggest_values';
import {ERROR_ICON, row} from './suggestion_rows';
import {beginsWith, EM_DASH, getTypedFields} from './words';

/**
 * `binding` is the last command matched in full. For "/tasks ad" that is Tasks, and "ad" selects
 * among its subcommands; before the first match there are no rows.
 */
const suggestWords = ({binding, incomplete}: ParsedCommand): CommandSuggestion[] =>
    (binding?.bindings ?? [])
        .filter(({label}) => beginsWith(label, incomplete))
        .map(({label, description, hint, icon}) =>
            row({Complete: label, Suggestion: label, Description: description, Hint: hint, IconData: icon}),
        );

/** Completes the dashes, of which some may be typed already. */
function suggestFlags({form, binding, values, command, incomplete, incompleteStart}: ParsedCommand) {
    const before = command.slice(1, incompleteStart);
    // For "/tasks add -" one dash is found, so the prefix is the other one and the line becomes
    // "tasks add --title". An em dash stands for both and needs no more.
    const dashes = /-{0,2}$/.exec(before)?.[0].length;
    const prefix = before.endsWith(EM_DASH) ? '' : '--'.slice(dashes);
    // Fields that already have a value are left out; an empty value counts as none.
    return getTypedFields(form)
        .filter(({name, label}) => label && beginsWith(label, incomplete) && !values[name])
        .map(({label, description, hint}) =>
            row({
                Complete: prefix + label,
                Suggestion: `--${label}`,
                Description: description,
                Hint: hint,
                IconData: binding?.icon,
            }),
        );
}

/** The mark that stands before the value, in the states in which one is typed. */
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

/** The field that the user is filling in, or comes to next. */
function findField({state, form, field, position}: ParsedCommand): AppFieldRecord | undefined {
    // The parser's own field is still that of the previous value here, so the next one is looked
    // up by its position.
    if (state === ParseState.StartParameter) {
        return getTypedFields(form).find(next => next.position === position + 1);
    }
    // Compared with undefined because an empty delimiter also marks a state in which a value is
    // typed.
    return DELIMITERS[state] === undefined ? undefined : field;
}

const COMPLETE_STATES: ParseState[] = [
    ParseState.EndCommand,
    ParseState.CommandSeparator,
    ParseState.StartParameter,
    ParseState.ParameterSeparator,
    ParseState.EndValue,
];

/** Whether the line would do as it stands. */
function isExecutable(parsed: ParsedCommand): boolean {
    // Matters only for an empty list of rows: the answer decides whether the user sees the row
    // about missing suggestions.
    const {state, form, binding, field, values} = parsed;
    return (
        COMPLETE_STATES.includes(state) &&
        Boolean(form?.call ?? binding?.call ?? binding?.form?.call) &&
        getMissingFields(parsed).every(({value}) => value) &&
        (state !== ParseState.EndValue || (field !== undefined && field.name in values))
    );
}

/** Lets a row carry the whole line, in which it takes the place of what was being typed. */
function completeLine({command, incompleteStart}: ParsedCommand, suggestion: CommandSuggestion): CommandSuggestion {
    const {Complete} = suggestion;
    // For "/tasks ad" the token starts at 7, so "tasks " is kept and "add" follows. A row with
    // nothing to insert also drops the character before the token, usually a space.
    return {...suggestion, Complete: command.slice(1, incompleteStart - (Complete ? 0 : 1)) + Complete};
}

const suggestNext =
    (parsed: ParsedCommand, place: CommandPlace): Thunk<Promise<CommandSuggestion[]>> =>
    async (dispatch, getState) => {
        const text = getFormatText(getState());
        const {state} = parsed;
        if (state === ParseState.Error) {
            const Hint = text('apps.suggestion.errors.parser_error');
            return [row({Hint, Description: parsed.error, IconData: ERROR_ICON})];
        }
        if (state === ParseState.Command) {
            return suggestWords(parsed);
        }
        const field = findField(parsed);
        // Values go before flags: flags are offered at the start of an argument only when no
        // positional field is next.
        if (field) {
            return dispatch(suggestValues({parsed, field, place, delimiter: DELIMITERS[state] ?? ''}));
        }
        return state === ParseState.StartParameter || state === ParseState.Flag ? suggestFlags(parsed) : [];
    };

/** How a command line may go on. */
export const getSuggestions =
    (line: string, place: CommandPlace): Thunk<Promise<CommandSuggestion[]>> =>
    async (dispatch, getState) => {
        const parsed = await dispatch(parseCommand(line, place, true));
        const rows = await dispatch(suggestNext(parsed, place));
        if (!rows.length && !isExecutable(parsed)) {
            const Hint = getFormatText(getState())('apps.suggestion.no_suggestion');
            rows.push(row({Hint, IconData: ERROR_ICON}));
        }
        return rows.map(suggestion => completeLine(parsed, suggestion));
    };
