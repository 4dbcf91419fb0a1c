import type {TextValues} from '@/i18n/format_message';
import type {MessageId} from '@/i18n/messages';
import {AppFieldTypes} from '@/model/apps/constants';
import type {AppFieldRecord} from '@/model/apps/types';
import {ParseState} from './parse_state';
import type {ParsedCommand} from './parsed_command';
import {EM_DASH, END, isSameWord, isSpace} from './words';

interface Reading {
    /** The line is still being typed. */
    autocomplete: boolean;
    fields: AppFieldRecord[];
    /** An "=" stood behind the last flag. */
    hasEquals: boolean;
    /** A backslash stood before this character. */
    isEscaped: boolean;
}

/** Reads the character at the cursor, or the end. Says whether that was all. */
type Step = (parse: ParsedCommand, character: string, reading: Reading) => boolean;

const DONE = true;
const GO_ON = false;

function fail(parse: ParsedCommand, id: MessageId, values?: TextValues): boolean {
    parse.asError(parse.intl(id, values));
    return DONE;
}

function beginFlag(parse: ParsedCommand, reading: Reading): boolean {
    reading.hasEquals = false;
    parse.begin(ParseState.Flag);
    return GO_ON;
}

/** A value between two marks, in which spaces are letters like others. */
const readUntil =
    (mark: string, next: ParseState, missing: MessageId): Step =>
    (parse, character, {autocomplete}) => {
        if (character === END) {
            return autocomplete ? DONE : fail(parse, missing);
        }
        if (character !== mark) {
            parse.take(character);
            return GO_ON;
        }
        if (parse.incompleteStart === parse.i - 1) {
            return fail(parse, 'apps.error.parser.empty_value');
        }
        parse.i += 1;
        parse.state = next;
        return GO_ON;
    };

const readQuoted = readUntil('"', ParseState.EndQuotedValue, 'apps.error.parser.missing_quote');

const isTruth = (text: string, autocomplete: boolean): boolean =>
    ['true', 'false'].some(word => (autocomplete ? word.startsWith(text) : word === text));

const endValue: Step = (parse, character, {autocomplete}) => {
    const {field, incomplete} = parse;
    if (!field) {
        return fail(parse, 'apps.error.parser.missing_field_value');
    }
    if (field.type === AppFieldTypes.BOOL && !isTruth(incomplete, autocomplete)) {
        // The flag alone says yes, and what was read is the next argument.
        parse.values[field.name] = 'true';
        parse.i = parse.incompleteStart;
        parse.state = ParseState.StartParameter;
        return GO_ON;
    }
    if (character === END && autocomplete) {
        return DONE;
    }
    parse.values[field.name] = incomplete;
    parse.begin(character === END ? parse.state : ParseState.ParameterSeparator);
    return character === END;
};

/** How a command's arguments are read, by what is being read. */
export const FORM_STEPS: Partial<Record<ParseState, Step>> = {
    StartParameter(parse, character, reading) {
        if (character === END) {
            return DONE;
        }
        if (character === '-') {
            parse.i += 1;
            parse.state = ParseState.Flag1;
            return GO_ON;
        }
        if (character === EM_DASH) {
            parse.i += 1;
            return beginFlag(parse, reading);
        }
        parse.position += 1;
        const own = reading.fields.find(({position}) => position === parse.position);
        if (own) {
            parse.field = own;
            parse.state = ParseState.StartValue;
            return GO_ON;
        }
        const rest = reading.fields.find(({type, position}) => type === AppFieldTypes.TEXT && position === -1);
        parse.field = rest;
        if (!rest || parse.values[rest.name]) {
            return fail(parse, 'apps.error.parser.no_argument_pos_x');
        }
        parse.begin(ParseState.Rest);
        return GO_ON;
    },

    Rest(parse, character, {autocomplete}) {
        if (character !== END) {
            parse.take(character);
            return GO_ON;
        }
        if (!parse.field) {
            return fail(parse, 'apps.error.parser.missing_field_value');
        }
        if (!autocomplete) {
            parse.values[parse.field.name] = parse.incomplete;
        }
        return DONE;
    },

    ParameterSeparator(parse, character) {
        parse.incompleteStart = parse.i;
        if (isSpace(character)) {
            parse.i += 1;
            return GO_ON;
        }
        parse.state = ParseState.StartParameter;
        return character === END;
    },

    Flag1(parse, character, reading) {
        if (character === '-') {
            parse.i += 1;
        }
        return beginFlag(parse, reading);
    },

    Flag(parse, character, {autocomplete, fields}) {
        if (character === END && autocomplete) {
            return DONE;
        }
        if (character !== END && character !== '=' && !isSpace(character)) {
            parse.take(character);
            return GO_ON;
        }
        const flagName = parse.incomplete;
        parse.field = fields.find(({label}) => label && isSameWord(label, flagName));
        if (!parse.field) {
            return fail(parse, 'apps.error.parser.unexpected_flag', {flagName});
        }
        parse.incomplete = '';
        parse.state = ParseState.FlagValueSeparator;
        return GO_ON;
    },

    FlagValueSeparator(parse, character, reading) {
        parse.incompleteStart = parse.i;
        if (character === END && reading.autocomplete) {
            return DONE;
        }
        if (character === '=' && reading.hasEquals) {
            return fail(parse, 'apps.error.parser.multiple_equal');
        }
        if (character === '=' || isSpace(character)) {
            reading.hasEquals ||= character === '=';
            parse.i += 1;
        } else {
            parse.state = ParseState.StartValue;
        }
        return GO_ON;
    },

    StartValue(parse, character) {
        if (isSpace(character)) {
            return fail(parse, 'apps.error.parser.unexpected_whitespace');
        }
        parse.begin(ParseState.NonspaceValue);
        if (character === '"' || character === '`') {
            parse.i += 1;
            parse.state = character === '"' ? ParseState.QuotedValue : ParseState.TickValue;
        }
        return GO_ON;
    },

    NonspaceValue(parse, character) {
        if (character === END || isSpace(character)) {
            parse.state = ParseState.EndValue;
        } else {
            parse.take(character);
        }
        return GO_ON;
    },

    /** A backslash makes a letter of what follows it. */
    QuotedValue(parse, character, reading) {
        if (reading.isEscaped && character !== END) {
            reading.isEscaped = false;
            parse.take(character);
            return GO_ON;
        }
        if (character === '\\') {
            reading.isEscaped = true;
            parse.i += 1;
            return GO_ON;
        }
        return readQuoted(parse, character, reading);
    },

    TickValue: readUntil('`', ParseState.EndTickedValue, 'apps.error.parser.missing_tick'),

    EndValue: endValue,
    EndQuotedValue: endValue,
    EndTickedValue: endValue,
};
