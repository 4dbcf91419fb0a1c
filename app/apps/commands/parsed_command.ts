import type {FormatText} from '@/i18n/use_text';
import type {AppBindingRecord, AppFieldRecord, AppFormRecord} from '@/model/apps/types';
import {FORM_STEPS} from './form_steps';
import {ParseState} from './parse_state';
import {END, getCommandWord, getTypedFields, isSameWord, isSpace} from './words';

export type FormResult = {form?: AppFormRecord; error?: undefined} | {form?: undefined; error: string};

/** Provides the form of a command whose binding has none. */
export interface FormsCache {
    getForm: (location: string, binding: AppBindingRecord) => Promise<FormResult>;
}

/**
 * Parses one command line in two passes: first the words that name the command, then the arguments for its form. With
 * `autocomplete`, both passes accept an unfinished line, and the state tells which part of it is being typed.
 */
export class ParsedCommand {
    state: ParseState = ParseState.Start;
    /** The cursor: the index of the next character. */
    i = 0;
    /** The word, flag or value being read, and its index. */
    incomplete = '';
    incompleteStart = 0;
    /** The number of positional arguments read. */
    position = 0;
    /** The values by field name. */
    values: Record<string, string> = {};
    /** The path of the command, such as "/garden/water". */
    location = '';
    error = '';
    binding?: AppBindingRecord;
    form?: AppFormRecord;
    /** The field of the current or the last value. */
    field?: AppFieldRecord;

    constructor(
        readonly command: string,
        readonly formsCache: FormsCache,
        readonly intl: FormatText,
    ) {}

    asError(message: string): this {
        this.state = ParseState.Error;
        this.error = message;
        return this;
    }

    /** Starts a new word, flag or value at the cursor. */
    startToken(state: ParseState): void {
        this.incomplete = '';
        this.incompleteStart = this.i;
        this.state = state;
    }

    append(character: string): void {
        this.incomplete += character;
        this.i += 1;
    }

    /** Finds the command and its form. */
    async matchBinding(bindings: AppBindingRecord[], autocomplete = false): Promise<this> {
        if (!bindings.length) {
            return this.asError(this.intl('apps.error.parser.no_bindings'));
        }
        this.readWords(bindings, autocomplete);
        const {binding, command} = this;
        if (this.state === ParseState.Error || (autocomplete && !binding)) {
            return this;
        }
        if (!binding) {
            return this.asError(this.intl('apps.error.parser.no_match', {command}));
        }
        if (binding.bindings?.length) {
            return autocomplete ? this : this.asError(this.intl('apps.error.parser.execute_non_leaf'));
        }
        const found: FormResult = binding.form
            ? {form: binding.form}
            : await this.formsCache.getForm(this.location, binding);
        this.form = found.form;
        return found.error === undefined ? this : this.asError(found.error);
    }

    private readWords(bindings: AppBindingRecord[], autocomplete: boolean): void {
        let candidates = bindings;
        for (;;) {
            const character = this.command.charAt(this.i);
            switch (this.state) {
                case ParseState.Start:
                    if (character !== '/') {
                        this.asError(this.intl('apps.error.parser.no_slash_start'));
                        return;
                    }
                    this.i += 1;
                    this.startToken(ParseState.Command);
                    break;
                case ParseState.Command:
                    if (character === END && autocomplete) {
                        return;
                    }
                    if (character === END || isSpace(character)) {
                        this.state = ParseState.EndCommand;
                    } else {
                        this.append(character);
                    }
                    break;
                case ParseState.EndCommand: {
                    const match = candidates.find(binding => isSameWord(getCommandWord(binding), this.incomplete));
                    if (!match) {
                        return;
                    }
                    this.binding = match;
                    this.location += `/${match.label}`;
                    candidates = match.bindings ?? [];
                    this.state = ParseState.CommandSeparator;
                    break;
                }
                case ParseState.CommandSeparator:
                    if (isSpace(character)) {
                        this.i += 1;
                        break;
                    }
                    this.startToken(ParseState.Command);
                    if (character === END) {
                        return;
                    }
                    break;
                default:
                    this.asError(this.intl('apps.error.parser.unexpected_state', {state: this.state}));
                    return;
            }
        }
    }

    /** Reads the arguments, which follow the words of the command. */
    parseForm(autocomplete = false): this {
        if (this.state === ParseState.Error || !this.form) {
            return this;
        }
        const context = {autocomplete, fields: getTypedFields(this.form), hasEquals: false, isEscaped: false};
        this.state = ParseState.StartParameter;
        this.i = this.incompleteStart;
        let step = FORM_STEPS[this.state];
        while (step && !step(this, this.command.charAt(this.i), context)) {
            step = FORM_STEPS[this.state];
        }
        return this;
    }
}
