/*
 * Finds suggestions for a single field value of an app command. A table maps the field's type to a
 * function, and types outside the table are treated as text. Each function receives the same
 * `TypedValue` and returns a thunk that resolves to rows, so the caller need not know whether the
 * app or a search was involved. Failures while preparing or sending a lookup become a message row
 * instead of a rejected promise of their own.
 */
import {fetchOptions} from '@/apps/ask_app';
import {AppFieldTypes, COMMAND_SUGGESTION_ERROR} from '@/model/apps/constants';
import type {AppFieldRecord, AppSelectOption} from '@/model/apps/types';
import type {CommandSuggestion} from '@/model/integrations';
import {getFormatText} from '@/store/selectors/settings/format_text';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import type {CommandPlace} from './command_place';
import {composeCallFromParsed} from './compose_call';
import {createSuggestion} from './create_suggestion';
import {inTextMentionSuggestions, suggestChannels, suggestUsers} from './mention_suggestions';
import type {ParsedCommand} from './parsed_command';
import {isSpace, startsWith} from './words';

/** The value that the user is typing. */
interface TypedValue {
    parsed: ParsedCommand;
    field: AppFieldRecord;
    place: CommandPlace;
    /** The opening quote or backtick of the value, if there is one. */
    delimiter: string;
}

/**
 * The common shape lets the table below hold all variants. Those that need neither the store nor a
 * request still return a promise.
 */
type GetSuggestions = (value: TypedValue) => Thunk<Promise<CommandSuggestion[]>>;

/** Puts a value with spaces in quotes or backticks, so that the parser reads it as one value. */
function quoteValue(value: string, delimiter: string): string {
    // The value is closed with the same mark that opened it. With an open quote, red becomes
    // "red"; with no mark it stays red, and only a space or tab inside brings in backticks.
    const mark = delimiter || (Array.from(value).some(isSpace) ? '`' : '');
    return mark + value + mark;
}

const getIcon = ({binding}: ParsedCommand, option?: AppSelectOption) => option?.icon_data || binding?.icon;

const getTextSuggestions: GetSuggestions =
    ({parsed, field, place, delimiter}) =>
    async dispatch => {
        const {incomplete} = parsed;
        // Mentions are looked up first because text may contain them. Only when none fit does the
        // text itself become the suggestion.
        const mentions = await dispatch(inTextMentionSuggestions(incomplete, place, delimiter));
        if (mentions.length) {
            return mentions;
        }
        const mark = delimiter || '"';
        // Repeats the typed text as its own completion, closing an open quote: "bring becomes
        // "bring". For an empty text Complete is empty as well, so no empty pair of quotes is
        // inserted.
        const typed = createSuggestion({
            Complete: incomplete && delimiter + incomplete + delimiter,
            Suggestion: `${field.modal_label || field.label || field.name}: ${mark}${incomplete}${mark}`,
            Description: field.description,
            IconData: getIcon(parsed),
        });
        return [typed];
    };

const getStaticSelectSuggestions: GetSuggestions =
    ({parsed, field, delimiter}) =>
    async (_dispatch, getState) => {
        // Letter case is ignored, so wa finds Water. An empty text matches every option, and a
        // field without options is treated like one in which nothing matches.
        const options = (field.options ?? []).filter(({label, value}) => startsWith(label || value, parsed.incomplete));
        if (!options.length) {
            const Hint = getFormatText(getState())('apps.suggestion.no_static');
            return [createSuggestion({Hint, IconData: COMMAND_SUGGESTION_ERROR})];
        }
        // The label is what the user reads and searches, but Complete inserts the value, because
        // that is what the command passes on.
        return options.map(option =>
            createSuggestion({
                Complete: quoteValue(option.value, delimiter),
                Suggestion: option.label || option.value,
                Hint: field.hint,
                Description: field.description,
                IconData: getIcon(parsed, option),
            }),
        );
    };

/**
 * Wraps the reason in the general app error text, so a failed preparation and a failed request
 * look alike to the user.
 */
function makeDynamicSelectSuggestionError(state: GlobalState, error: string): CommandSuggestion[] {
    const text = getFormatText(state);
    return [
        createSuggestion({
            Hint: text('apps.suggestion.dynamic.error'),
            Description: text('apps.error', {error}),
            IconData: COMMAND_SUGGESTION_ERROR,
        }),
    ];
}

/** Asks the app for the options. */
const getDynamicSelectSuggestions: GetSuggestions =
    ({parsed, field, place, delimiter}) =>
    async (dispatch, getState) => {
        const text = getFormatText(getState());
        const {call, errorMessage} = await dispatch(composeCallFromParsed(parsed, place));
        // The lookup needs a complete request. If none can be built, the function ends here,
        // before anything is sent.
        if (!call) {
            const error = text('apps.error.lookup.error_preparing_request', {errorMessage});
            return makeDynamicSelectSuggestionError(getState(), error);
        }
        // Tells the app which field is asked about and what has been typed. The rows returned are
        // not filtered again here, so narrowing by the query is up to the app.
        const request = {...call, selected_field: field.name, query: parsed.incomplete};
        const {data, error} = await dispatch(fetchOptions(request));
        // Tests for undefined, so an empty error text still counts as a failure, and `data` is
        // known to be present below.
        if (error !== undefined) {
            return makeDynamicSelectSuggestionError(getState(), error);
        }
        // An empty answer is not a failure: the message has no error icon, unlike the one for a
        // static menu without a match.
        if (!data.length) {
            const Description = text('apps.suggestion.no_dynamic');
            return [createSuggestion({Hint: text('apps.suggestion.no_static'), Description})];
        }
        // Here the value is the main text and the label the description, the other way round from
        // a static menu, where the label comes first.
        return data.map(option =>
            createSuggestion({
                Complete: quoteValue(option.value, delimiter),
                Suggestion: option.value,
                Description: option.label || option.value,
                IconData: getIcon(parsed, option),
            }),
        );
    };

const getUserFieldSuggestions: GetSuggestions = ({parsed, place}) =>
    suggestUsers(parsed.incomplete.trim().replace(/^@/, ''), place);

const getChannelFieldSuggestions: GetSuggestions = ({parsed, place}) =>
    suggestChannels(parsed.incomplete.trim().replace(/^~/, ''), place);

/**
 * Compares with the lower-case words directly. For f only false remains; for maybe the list is
 * empty, and the caller of this module decides what to show.
 */
const getBooleanSuggestions: GetSuggestions =
    ({parsed, field}) =>
    async () =>
        ['true', 'false']
            .filter(word => word.startsWith(parsed.incomplete))
            .map(word =>
                createSuggestion({
                    Complete: word,
                    Suggestion: word,
                    Hint: field.hint,
                    Description: field.description,
                    IconData: getIcon(parsed),
                }),
            );

/**
 * Keyed by plain strings and partial, so a lookup with another type gives undefined, which the
 * exported function turns into text suggestions.
 */
const SUGGESTIONS_BY_TYPE: Partial<Record<string, GetSuggestions>> = {
    [AppFieldTypes.USER]: getUserFieldSuggestions,
    [AppFieldTypes.CHANNEL]: getChannelFieldSuggestions,
    [AppFieldTypes.BOOL]: getBooleanSuggestions,
    [AppFieldTypes.STATIC_SELECT]: getStaticSelectSuggestions,
    [AppFieldTypes.DYNAMIC_SELECT]: getDynamicSelectSuggestions,
};

/**
 * Returns the suggestions for a value, which depend on the type of its field. Some are requested from the app or the
 * chat server. If a menu or a search has no match or fails, the only suggestion is a message that says so.
 */
export const getValueSuggestions: GetSuggestions = value =>
    (SUGGESTIONS_BY_TYPE[value.field.type] ?? getTextSuggestions)(value);
