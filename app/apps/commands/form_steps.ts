/*
 * Reads the arguments of a command one character at a time, with one step per parser state.
 * ParsedCommand.parseForm looks up the step for the current state, gives it the character at the
 * cursor and repeats until a step returns true. Steps hand over by setting parse.state, often
 * without moving the cursor, so that the next one sees the same character. Each call must move the
 * cursor, change the state or finish, or the loop would not end. The ParsedCommand holds the
 * cursor, the current token and the values.
 */
import type {TextValues} from '@/i18n/format_message';
import type {MessageId} from '@/i18n/messages';
import {AppFieldTypes} from '@/model/apps/constants';
import type {AppFieldRecord} from '@/model/apps/types';
import {ParseState} from './parse_state';
import type {ParsedCommand} from './parsed_command';
import {EM_DASH, END, isSameWord, isSpace} from './words';

/**
 * One object serves a whole run of parseForm. A step that changes hasEquals or isEscaped needs the
 * object itself, as an assignment to a destructured copy would be lost.
 */
interface FormContext {
    /** Whether the command is still being typed. */
    autocomplete: boolean;
    fields: AppFieldRecord[];
    /** Whether an "=" followed the last flag. */
    hasEquals: boolean;
    /** Whether the previous character was a backslash. */
    isEscaped: boolean;
}

/** Processes the character at the cursor. Returns whether parsing is finished. */
type Step = (parse: ParsedCommand, character: string, context: FormContext) => boolean;

/**
 * Failures end with DONE too; only parse.state, which `fail` sets to Error, tells them apart.
 */
const DONE = true;
const CONTINUE = false;

function fail(parse: ParsedCommand, id: MessageId, values?: TextValues): boolean {
    parse.asError(parse.intl(id, values));
    return DONE;
}

/**
 * The cursor must already be behind the dashes, as the name starts there. Without the reset,
 * "--title=a --owner=b" would fail at its second equals sign.
 */
function startFlag(parse: ParsedCommand, context: FormContext): boolean {
    context.hasEquals = false;
    parse.startToken(ParseState.Flag);
    return CONTINUE;
}

/**
 * The marks that can close a value, by the one that opens it. Phone keyboards turn straight quotes into those of the
 * user's language.
 */
const CLOSING_MARKS: Record<string, string> = {'`': '`', '"': '"', '“': '”', '”': '”', '„': '“”'};

/** Reads a quoted value up to the closing mark. */
const readUntilClosed =
    (next: ParseState, missing: MessageId): Step =>
    (parse, character, {autocomplete}) => {
        // Must come first: past the end, charAt gives an empty string, which `includes` finds in
        // any text, so it would pass for a closing mark.
        if (character === END) {
            return autocomplete ? DONE : fail(parse, missing);
        }
        // The opening mark stands at incompleteStart, and only its own partners close the value.
        // In "a “b” c" the curly quotes are plain text.
        if (!CLOSING_MARKS[parse.command.charAt(parse.incompleteStart)]?.includes(character)) {
            parse.append(character);
            return CONTINUE;
        }
        if (parse.incompleteStart === parse.i - 1) {
            return fail(parse, 'apps.error.parser.empty_value');
        }
        parse.i += 1;
        parse.state = next;
        return CONTINUE;
    };

const readQuoted = readUntilClosed(ParseState.EndQuotedValue, 'apps.error.parser.missing_quote');

/**
 * While the user types, the beginning of a word is enough, so "t" and even an empty text pass. A
 * finished line needs the exact word.
 */
const isBoolean = (text: string, autocomplete: boolean): boolean =>
    ['true', 'false'].some(word => (autocomplete ? word.startsWith(text) : word === text));

const endValue: Step = (parse, character, {autocomplete}) => {
    const {field, incomplete} = parse;
    if (!field) {
        return fail(parse, 'apps.error.parser.missing_field_value');
    }
    if (field.type === AppFieldTypes.BOOL && !isBoolean(incomplete, autocomplete)) {
        // A flag without a value means true. The text is the next argument.
        parse.values[field.name] = 'true';
        // In "--urgent --title x", the text "--title" is no boolean, so the cursor returns to its
        // first dash and it is read again as a flag.
        parse.i = parse.incompleteStart;
        parse.state = ParseState.StartParameter;
        return CONTINUE;
    }
    // Nothing is stored, and the text stays in `incomplete` for the suggestions to complete.
    if (character === END && autocomplete) {
        return DONE;
    }
    parse.values[field.name] = incomplete;
    parse.startToken(character === END ? parse.state : ParseState.ParameterSeparator);
    return character === END;
};

/** The parser's step for each state in which it reads arguments. */
export const FORM_STEPS: Partial<Record<ParseState, Step>> = {
    StartParameter(parse, character, context) {
        if (character === END) {
            return DONE;
        }
        if (character === '-') {
            parse.i += 1;
            parse.state = ParseState.Flag1;
            return CONTINUE;
        }
        if (character === EM_DASH) {
            parse.i += 1;
            return startFlag(parse, context);
        }
        // Flags do not count: in "--urgent x", x is still the first positional argument.
        parse.position += 1;
        const field = context.fields.find(({position}) => position === parse.position);
        if (field) {
            parse.field = field;
            parse.state = ParseState.StartValue;
            return CONTINUE;
        }
        // With no field at this position, a text field with position -1 takes the rest of the
        // line, unless a flag has already given it a value.
        const rest = context.fields.find(({type, position}) => type === AppFieldTypes.TEXT && position === -1);
        parse.field = rest;
        if (!rest || parse.values[rest.name]) {
            return fail(parse, 'apps.error.parser.no_argument_pos_x');
        }
        parse.startToken(ParseState.Rest);
        return CONTINUE;
    },

    Rest(parse, character, {autocomplete}) {
        if (character !== END) {
            parse.append(character);
            return CONTINUE;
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
        // Moves along with the spaces, so that a suggestion at the end of the line lands behind
        // them.
        parse.incompleteStart = parse.i;
        if (isSpace(character)) {
            parse.i += 1;
            return CONTINUE;
        }
        parse.state = ParseState.StartParameter;
        return character === END;
    },

    Flag1(parse, character, context) {
        if (character === '-') {
            parse.i += 1;
        }
        return startFlag(parse, context);
    },

    Flag(parse, character, {autocomplete, fields}) {
        if (character === END && autocomplete) {
            return DONE;
        }
        // The character that ends the name is not consumed, because FlagValueSeparator has to see
        // the "=" to notice a second one.
        if (character !== END && character !== '=' && !isSpace(character)) {
            parse.append(character);
            return CONTINUE;
        }
        const flagName = parse.incomplete;
        parse.field = fields.find(({label}) => label && isSameWord(label, flagName));
        if (!parse.field) {
            return fail(parse, 'apps.error.parser.unexpected_flag', {flagName});
        }
        parse.incomplete = '';
        parse.state = ParseState.FlagValueSeparator;
        return CONTINUE;
    },

    FlagValueSeparator(parse, character, context) {
        parse.incompleteStart = parse.i;
        if (character === END && context.autocomplete) {
            return DONE;
        }
        if (character === '=' && context.hasEquals) {
            return fail(parse, 'apps.error.parser.multiple_equal');
        }
        if (character === '=' || isSpace(character)) {
            context.hasEquals ||= character === '=';
            parse.i += 1;
        } else {
            // A finished line may end here as well. The value is then empty, which endValue turns
            // into "true" for a boolean field.
            parse.state = ParseState.StartValue;
        }
        return CONTINUE;
    },

    StartValue(parse, character) {
        if (isSpace(character)) {
            return fail(parse, 'apps.error.parser.unexpected_whitespace');
        }
        // Set before the opening mark is skipped: readUntilClosed looks the mark up at this index,
        // and endValue may return to it.
        parse.startToken(ParseState.NonspaceValue);
        if (character in CLOSING_MARKS) {
            parse.i += 1;
            parse.state = character === '`' ? ParseState.TickValue : ParseState.QuotedValue;
        }
        return CONTINUE;
    },

    NonspaceValue(parse, character) {
        if (character === END || isSpace(character)) {
            parse.state = ParseState.EndValue;
        } else {
            parse.append(character);
        }
        return CONTINUE;
    },

    /** A backslash adds the next character to the value unchanged. */
    QuotedValue(parse, character, context) {
        // Comes before the test for a backslash, so that two backslashes give one.
        if (context.isEscaped && character !== END) {
            context.isEscaped = false;
            parse.append(character);
            return CONTINUE;
        }
        if (character === '\\') {
            context.isEscaped = true;
            parse.i += 1;
            return CONTINUE;
        }
        return readQuoted(parse, character, context);
    },

    TickValue: readUntilClosed(ParseState.EndTickedValue, 'apps.error.parser.missing_tick'),

    EndValue: endValue,
    EndQuotedValue: endValue,
    EndTickedValue: endValue,
};
