import type {
    AppBindingRecord,
    AppCallRecord,
    AppCallResponse,
    AppFieldRecord,
    AppFormRecord,
    AppFormValue,
    AppSelectOption,
} from '@/model/apps/types';
import type {DialogElement, DialogForm, DialogSubmissionResponse, InteractiveDialogRecord} from '@/model/integrations';
import {isRecord, mapValues} from '@/utils/records';
import {ifPresent, list, optional, record, type Shape, strictList, text} from './shape';

/*
 * The expected shapes of forms and answers from apps and integrations, which the server passes on unchecked. Missing
 * fields, options and elements are left out. Other faults make the whole answer invalid, so that the user is told.
 */

const optionalText = ifPresent(text);

const fieldErrors: Shape<Record<string, string>> = value =>
    mapValues(record<Record<string, string>>()(value), entry => text(entry));

const callShape = record<AppCallRecord>({path: text});

const optionShape = record<AppSelectOption>({label: text, value: text});

const formValue: Shape<AppFormValue> = value => {
    if (Array.isArray(value)) {
        return strictList(optionShape)(value);
    }
    return isRecord(value) ? optionShape(value) : (value as AppFormValue);
};

const appFormShape = record<AppFormRecord>({
    title: optionalText,
    header: optionalText,
    submit_buttons: optionalText,
    call: ifPresent(callShape),
    fields: strictList(
        record<AppFieldRecord>({
            name: text,
            type: text,
            label: optionalText,
            modal_label: optionalText,
            hint: optionalText,
            description: optionalText,
            subtype: optionalText,
            value: formValue,
            options: ifPresent(strictList(optionShape)),
        }),
    ),
});

const answerFields = {
    type: optionalText,
    markdown: optionalText,
    error: optionalText,
    navigate_to_url: optionalText,
    form: ifPresent(appFormShape),
};

/** In an accepted submission, `data` can be anything, and isn't read. */
export const appAnswerShape = record<AppCallResponse>({
    ...answerFields,
    data: optional(record({errors: ifPresent(fieldErrors)})),
});

/** The response to a search for the options of a menu. */
export const appOptionsShape = record<AppCallResponse>({
    ...answerFields,
    data: ifPresent(record({items: ifPresent(strictList(optionShape))})),
});

/** A command, button or menu item of an app. Invalid ones in it are skipped, because no user waits for them. */
export const appBindingShape: Shape<AppBindingRecord> = value =>
    record<AppBindingRecord>({
        location: text,
        label: text,
        hint: optionalText,
        description: optionalText,
        call: ifPresent(callShape),
        form: ifPresent(appFormShape),
        bindings: ifPresent(list(appBindingShape)),
    })(value);

const dialogFormShape = record<DialogForm>({
    title: text,
    introduction_text: text,
    submit_label: text,
    elements: strictList(
        record<DialogElement>({
            name: text,
            display_name: text,
            type: text,
            subtype: optionalText,
            placeholder: optionalText,
            help_text: optionalText,
            data_source: optionalText,
            options: strictList(record<{text: string; value: string}>({text, value: text})),
        }),
    ),
});

/** A dialog that an integration opens. An invalid form becomes undefined. */
export const dialogShape = record<InteractiveDialogRecord>({dialog: optional(dialogFormShape)});

export const dialogAnswerShape = record<DialogSubmissionResponse>({
    error: optionalText,
    errors: ifPresent(fieldErrors),
});
