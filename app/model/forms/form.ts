import type {FormatText} from '@/i18n/use_text';
import {signal} from '@/utils/emitter';
import {checkDialogElementForError} from './check_field';
import {type FieldValue, type FormContent, type FormValues, isInput} from './fields';

export interface FormState extends FormContent {
    values: FormValues;
    /** Field name to error message. */
    fieldErrors: Record<string, string>;
    /**
     * The error of the whole form. `count` changes with each error, so that screen readers announce a repeated one
     * again.
     */
    formError?: {text: string; count: number};
    /**
     * Set if the last submission was rejected, to a new object each time. Failed refreshes don't count, as the user may
     * be typing. `hasFormError` tells whether the rejection has set `formError`.
     */
    rejection?: {hasFormError: boolean};
    isSubmitting: boolean;
}

/** The errors of a rejected submission. */
export interface FormErrors {
    error?: string;
    /** Field name to error message. */
    errors?: Record<string, string>;
}

/** Returns the errors of all fields with their labels, as one text. */
export const describeFieldErrors = ({fields, fieldErrors}: FormState): string =>
    fields
        .filter(({name}) => fieldErrors[name])
        .map(({label, name}) => `${label ?? name}: ${fieldErrors[name]}`)
        .join(' ');

const readValues = ({fields}: FormContent): FormValues =>
    Object.fromEntries(fields.map(({name, value}) => [name, value]));

/** The fields, values and errors of an open form. A rejected submission keeps the values. */
export class Form {
    private state: FormState;
    private readonly changed = signal();
    /** Field name to the number of its latest change. */
    private readonly lastChanges = new Map<string, number>();
    private changeCount = 0;
    private errorCount = 0;

    constructor(
        content: FormContent,
        private readonly formatText: FormatText,
    ) {
        this.state = {...content, values: readValues(content), fieldErrors: {}, isSubmitting: false};
    }

    getState = (): FormState => this.state;

    subscribe = this.changed.listen;

    /** Sets the value of a field. Doesn't validate it: an error of the field stays until the next submission. */
    change = (name: string, value: FieldValue): void => {
        this.changeCount += 1;
        this.lastChanges.set(name, this.changeCount);
        this.set({values: {...this.state.values, [name]: value}});
    };

    /**
     * Shows errors at their fields. The form itself shows `error` or, without one, the first error of a field that is
     * not visible. If there are no errors at all, it shows a general one.
     */
    updateErrors(errors: FormErrors): void {
        this.set(this.locate(errors));
    }

    private locate({error = '', errors = {}}: FormErrors): Pick<FormState, 'fieldErrors' | 'formError'> {
        const isShown = (name: string) => this.state.fields.some(field => field.name === name && isInput(field));
        const entries = Object.entries(errors);
        const known = entries.filter(([name]) => isShown(name));
        const unknown = entries.find(([name]) => !isShown(name));
        const aside =
            unknown &&
            this.formatText('apps.error.responses.unknown_field_error', {field: unknown[0], error: unknown[1]});
        const text = error || aside || (known.length ? '' : this.formatText('apps.error.unknown'));
        const {fieldErrors, formError} = this.state;
        this.errorCount += 1;
        return {
            fieldErrors: known.length ? Object.fromEntries(known) : fieldErrors,
            formError: text ? {text, count: this.errorCount} : formError,
        };
    }

    /** Shows an error on one field. */
    setFieldError(name: string, error: string): void {
        this.set({fieldErrors: {...this.state.fieldErrors, [name]: error}});
    }

    /** Validates all fields and shows their errors. Returns whether the form can be submitted. */
    private check(values: FormValues): boolean {
        const faults = this.state.fields.flatMap(field => {
            const message = checkDialogElementForError(field, values[field.name] ?? null);
            return message ? [[field.name, this.formatText(message.id, message.values)]] : [];
        });
        this.set({
            fieldErrors: Object.fromEntries(faults),
            rejection: faults.length ? {hasFormError: false} : undefined,
        });
        return !faults.length;
    }

    /**
     * Validates the form and passes its values to `send`, unless a submission is running. Shows the errors that the
     * validation finds or to which `send` resolves. If `send` rejects, shows a general error and rejects as well.
     * `chosen` holds the value of the pressed button.
     */
    submit = async (
        send: (values: FormValues) => Promise<FormErrors | undefined>,
        chosen?: FormValues,
    ): Promise<void> => {
        // There can be other values, for fields that appear only after a refresh.
        const shown = this.state.fields.map(({name}) => [name, this.state.values[name] ?? null]);
        const values: FormValues = {...Object.fromEntries(shown), ...chosen};
        if (this.state.isSubmitting || !this.check(values)) {
            return;
        }
        this.set({isSubmitting: true});
        let refusal: FormErrors | undefined = {};
        try {
            refusal = await send(values);
        } finally {
            if (refusal) {
                const errors = this.locate(refusal);
                const rejection = {hasFormError: errors.formError !== this.state.formError};
                this.set({...errors, rejection, isSubmitting: false});
            } else {
                // The next step of a form starts without the errors of the previous one.
                this.set({formError: undefined, isSubmitting: false});
            }
        }
    };

    /**
     * Call this before requesting new fields. The returned function applies them, and keeps values that the user has
     * changed since.
     */
    beginRefresh(): (content: FormContent) => void {
        const asked = this.changeCount;
        return content => {
            const values = readValues(content);
            for (const {name} of content.fields) {
                if ((this.lastChanges.get(name) ?? 0) > asked) {
                    values[name] = this.state.values[name] ?? null;
                }
            }
            this.set({...content, values});
        };
    }

    private set(change: Partial<FormState>) {
        this.state = {...this.state, ...change};
        this.changed.notify();
    }
}
