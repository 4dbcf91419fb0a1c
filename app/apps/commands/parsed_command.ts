import type {FormatText} from '@/i18n/use_text';
import type {AppBindingRecord, AppFieldRecord, AppFormRecord} from '@/model/apps/types';
import {FORM_STEPS} from './form_steps';
import {ParseState} from './parse_state';
import {END, getTypedFields, isSameWord, isSpace, wordOf} from './words';

export type FormResult = {form?: AppFormRecord; error?: undefined} | {form?: undefined; error: string};

/** Has the forms of commands whose binding brings none. */
export interface FormsCache {
    getForm: (location: string, binding: AppBindingRecord) => Promise<FormResult>;
}

/**
 * The reading of one command line: first the words that name the command, then what is given to the fields of its form.
 * To suggest how a line may go on, both passes stop quietly where it ends, and the state tells what was being typed.
 */
export class ParsedCommand {
    state: ParseState = ParseState.Start;
    /** Where the next character stands. */
    i = 0;
    /** The word, flag or value that is being read, and where it begins. */
    incomplete = '';
    incompleteStart = 0;
    /** How many arguments without a flag were read. */
    position = 0;
    /** What was given, by the fields' names. */
    values: Record<string, string> = {};
    /** The words of the command, each behind a "/". */
    location = '';
    error = '';
    binding?: AppBindingRecord;
    form?: AppFormRecord;
    /** The field whose value is being read, or was last. */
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

    /** Begins a new word, flag or value at the cursor. */
    begin(state: ParseState): void {
        this.incomplete = '';
        this.incompleteStart = this.i;
        this.state = state;
    }

    take(character: string): void {
        this.incomplete += character;
        this.i += 1;
    }

    /** Finds the command that the line names, and its form. */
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
                    this.begin(ParseState.Command);
                    break;
                case ParseState.Command:
                    if (character === END && autocomplete) {
                        return;
                    }
                    if (character === END || isSpace(character)) {
                        this.state = ParseState.EndCommand;
                    } else {
                        this.take(character);
                    }
                    break;
                case ParseState.EndCommand: {
                    const match = candidates.find(binding => isSameWord(wordOf(binding), this.incomplete));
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
                    this.begin(ParseState.Command);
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

    /** Reads what the line gives to the form, from the first word on that names no command. */
    parseForm(autocomplete = false): this {
        if (this.state === ParseState.Error || !this.form) {
            return this;
        }
        const reading = {autocomplete, fields: getTypedFields(this.form), hasEquals: false, isEscaped: false};
        this.state = ParseState.StartParameter;
        this.i = this.incompleteStart;
        let step = FORM_STEPS[this.state];
        while (step && !step(this, this.command.charAt(this.i), reading)) {
            step = FORM_STEPS[this.state];
        }
        return this;
    }
}
