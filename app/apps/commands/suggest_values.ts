/*
 * Builds the suggestion rows for the value being typed into one field of an app command. The
 * exported function picks a handler by the field's type and hands it the parsed command, the
 * field, the place and the open mark. Handlers return thunks, so some answer from the field's own
 * data while others search for users and channels or ask the app. The Complete text of the rows
 * built here covers just the value with its marks, not the command before it.
 */
import {fetchOptions} from '@/apps/ask_app';
import {AppFieldTypes} from '@/model/apps/constants';
import type {AppFieldRecord, AppSelectOption} from '@/model/apps/types';
import type {CommandSuggestion} from '@/model/integrations';
import {getFormatText} from '@/store/selectors/settings/format_text';
import type {Thunk} from '@/store/store';
import type {CommandPlace} from './command_place';
import {composeCallFromParsed} from './compose_call';
import type {ParsedCommand} from './parsed_command';
import {suggestChannels, suggestMentions, suggestUsers} from './suggest_mentions';
import {ERROR_ICON, row} from './suggestion_rows';
import {beginsWith, isSpace} from './words';

/** The value that is being typed. */
interface Typed {
    parsed: ParsedCommand;
    field: AppFieldRecord;
    place: CommandPlace;
    /** The mark before the value; it is not closed yet. */
    delimiter: string;
}

type Suggest = (typed: Typed) => Thunk<Promise<CommandSuggestion[]>>;

/** A value with spaces stays one value between marks. */
function enclose(value: string, delimiter: string): string {
    // A mark that is already open is used even if the value has no space. Without one, a space or
    // tab calls for backticks: next week is wrapped in them, while Monday stays bare.
    const mark = delimiter || (Array.from(value).some(isSpace) ? '`' : '');
    return mark + value + mark;
}

/**
 * An empty option icon falls back to the icon of the binding too, which `??` would not do.
 */
const iconOf = ({binding}: ParsedCommand, option?: AppSelectOption) => option?.icon_data || binding?.icon;

const suggestText: Suggest =
    ({parsed, field, place, delimiter}) =>
    async dispatch => {
        const {incomplete} = parsed;
        const mentions = await dispatch(suggestMentions(incomplete, place, delimiter));
        // The quote is for display only. Complete below uses the delimiter that was really typed,
        // so an unquoted text gets no marks there.
        const mark = delimiter || '"';
        const own = row({
            Complete: incomplete && delimiter + incomplete + delimiter,
            Suggestion: `${field.modal_label || field.label || field.name}: ${mark}${incomplete}${mark}`,
            Description: field.description,
            IconData: iconOf(parsed),
        });
        // Mentions found in the text replace the row that echoes it; the two are not shown
        // together.
        return mentions.length ? mentions : [own];
    };

const suggestOptions: Suggest =
    ({parsed, field, delimiter}) =>
    async (_dispatch, getState) => {
        // An option without a label is matched by its value, which is also the text shown for it
        // below.
        const options = (field.options ?? []).filter(({label, value}) => beginsWith(label || value, parsed.incomplete));
        if (!options.length) {
            return [row({Hint: getFormatText(getState())('apps.suggestion.no_static'), IconData: ERROR_ICON})];
        }
        return options.map(option =>
            row({
                Complete: enclose(option.value, delimiter),
                Suggestion: option.label || option.value,
                Hint: field.hint,
                Description: field.description,
                IconData: iconOf(parsed, option),
            }),
        );
    };

/** Only the app knows the options. */
const lookUpOptions: Suggest =
    ({parsed, field, place, delimiter}) =>
    async (dispatch, getState) => {
        const text = getFormatText(getState());
        const fail = (error: string) => [
            row({
                Hint: text('apps.suggestion.dynamic.error'),
                Description: text('apps.error', {error}),
                IconData: ERROR_ICON,
            }),
        ];
        const {call, errorMessage} = await dispatch(composeCallFromParsed(parsed, place));
        // Without a call there is nothing to send, so the reason is shown and the app is not
        // asked.
        if (!call) {
            return fail(text('apps.error.lookup.error_preparing_request', {errorMessage}));
        }
        // The copy adds which field is being filled and the text so far, so that the app can
        // narrow its options. The composed call itself stays unchanged.
        const request = {...call, selected_field: field.name, query: parsed.incomplete};
        const {data, error} = await dispatch(fetchOptions(request));
        if (error !== undefined) {
            return fail(error);
        }
        if (!data.length) {
            return [row({Hint: text('apps.suggestion.no_static'), Description: text('apps.suggestion.no_dynamic')})];
        }
        return data.map(option =>
            row({
                Complete: enclose(option.value, delimiter),
                Suggestion: option.value,
                Description: option.label || option.value,
                IconData: iconOf(parsed, option),
            }),
        );
    };

/**
 * Matches against two fixed words: t leaves true, an empty text leaves both, and a text that
 * starts neither gives an empty list, not a message.
 */
const suggestTruth: Suggest =
    ({parsed, field}) =>
    async () =>
        ['true', 'false']
            .filter(word => word.startsWith(parsed.incomplete))
            .map(word =>
                row({
                    Complete: word,
                    Suggestion: word,
                    Hint: field.hint,
                    Description: field.description,
                    IconData: iconOf(parsed),
                }),
            );

const SUGGEST: Partial<Record<string, Suggest>> = {
    [AppFieldTypes.USER]: ({parsed, place}) => suggestUsers(parsed.incomplete.trim().replace(/^@/, ''), place),
    [AppFieldTypes.CHANNEL]: ({parsed, place}) => suggestChannels(parsed.incomplete.trim().replace(/^~/, ''), place),
    [AppFieldTypes.BOOL]: suggestTruth,
    [AppFieldTypes.STATIC_SELECT]: suggestOptions,
    [AppFieldTypes.DYNAMIC_SELECT]: lookUpOptions,
};

/** What a field can take that begins with what was typed. */
export const suggestValues: Suggest = typed => (SUGGEST[typed.field.type] ?? suggestText)(typed);
