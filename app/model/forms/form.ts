import type {FormatText} from '@/i18n/use_text';
import {signal} from '@/utils/emitter';
import {checkDialogElementForError} from './check_field';
import {type FieldValue, type FormContent, type FormValues, isFilledIn} from './fields';

export interface FormState extends FormContent {
    values: FormValues;
    /** What is wrong with fields, by their names. */
    fieldErrors: Record<string, string>;
    /** What is wrong with the whole, and how often something was: the same is said anew each time. */
    formError?: {text: string; count: number};
    isSubmitting: boolean;
}

/** Why a form was not taken. */
export interface Refusal {
    error?: string;
    /** Field name to what is wrong there. */
    errors?: Record<string, string>;
}

const readValues = ({fields}: FormContent): FormValues =>
    Object.fromEntries(fields.map(({name, value}) => [name, value]));

/**
 * A form while it is filled in. What the user enters stays until it was taken, whatever the other side answers, and
 * however late.
 */
export class Form {
    private state: FormState;
    private readonly changed = signal();
    /** When each field was changed last, counted in changes. */
    private readonly changes = new Map<string, number>();
    private now = 0;
    private refusals = 0;

    constructor(
        content: FormContent,
        private readonly text: FormatText,
    ) {
        this.state = {...content, values: readValues(content), fieldErrors: {}, isSubmitting: false};
    }

    getState = (): FormState => this.state;

    subscribe = this.changed.listen;

    change = (name: string, value: FieldValue): void => {
        this.now += 1;
        this.changes.set(name, this.now);
        this.set({values: {...this.state.values, [name]: value}});
    };

    /** Tells what is wrong, each thing as close to where it is as possible. */
    refuse({error = '', errors = {}}: Refusal): void {
        const isShown = (name: string) => this.state.fields.some(field => field.name === name && isFilledIn(field));
        const entries = Object.entries(errors);
        const known = entries.filter(([name]) => isShown(name));
        const unknown = entries.find(([name]) => !isShown(name));
        const aside =
            unknown && this.text('apps.error.responses.unknown_field_error', {field: unknown[0], error: unknown[1]});
        const text = error || aside || (known.length ? '' : this.text('apps.error.unknown'));
        const {fieldErrors, formError} = this.state;
        this.refusals += 1;
        this.set({
            fieldErrors: known.length ? Object.fromEntries(known) : fieldErrors,
            formError: text ? {text, count: this.refusals} : formError,
        });
    }

    /** Says the same of one field. */
    refuseField(name: string, error: string): void {
        this.set({fieldErrors: {...this.state.fieldErrors, [name]: error}});
    }

    /** Whether all fields can be sent. Those that can't are marked. */
    private check(values: FormValues): boolean {
        const faults = this.state.fields.flatMap(field => {
            const message = checkDialogElementForError(field, values[field.name] ?? null);
            return message ? [[field.name, this.text(message.id, message.values)]] : [];
        });
        this.set({fieldErrors: Object.fromEntries(faults)});
        return !faults.length;
    }

    /**
     * Sends the form, unless it is on its way already. `chosen` is what the press on the button itself says. `send` gives
     * a refusal, or takes it from there.
     */
    submit = async (send: (values: FormValues) => Promise<Refusal | undefined>, chosen?: FormValues): Promise<void> => {
        const values = {...this.state.values, ...chosen};
        if (this.state.isSubmitting || !this.check(values)) {
            return;
        }
        this.set({isSubmitting: true});
        const refusal = await send(values);
        this.set({isSubmitting: false});
        if (refusal) {
            this.refuse(refusal);
        } else {
            // The next step of a form begins without the faults of the last one.
            this.set({formError: undefined});
        }
    };

    /** Awaits another content. What the user changes until that has come stays as it is. */
    expect(): (content: FormContent) => void {
        const asked = this.now;
        return content => {
            const values = readValues(content);
            for (const {name} of content.fields) {
                if ((this.changes.get(name) ?? 0) > asked) {
                    values[name] = this.state.values[name] ?? null;
                }
            }
            this.set({...content, values});
        };
    }

    private set(change: Partial<FormState>) {
        this.state = {...this.state, ...change};
        this.changed.tell();
    }
}
