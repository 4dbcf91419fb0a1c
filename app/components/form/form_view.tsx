import {focusForTyping} from '@platform/text_boxes';
import {useEffect, useEffectEvent, useRef} from 'react';
import {Button} from '@/components/kit/buttons/button';
import type {FieldValue, FormValues} from '@/model/forms/fields';
import {describeFieldErrors, type FormState} from '@/model/forms/form';
import {announce} from '@/navigation/announcer';
import styles from './form.module.css';
import {FormField, type GetOptions} from './form_field';
import {FormMarkdown} from './form_markdown';

interface Props {
    form: FormState;
    /** Should be stable, as well as `getOptions`, so that only a changed field renders again. */
    onChange: (name: string, value: FieldValue) => void;
    getOptions?: GetOptions;
    /** Called with the value of the pressed button, if the form has its own submit buttons. */
    onSubmit?: (buttonValue: FormValues) => void;
    testID: string;
}

/**
 * The scrolling main area of a screen, with a form: its fields, its error messages and, if it has any, its own submit
 * buttons. After a rejected submission, it scrolls to the error of the form, or else focuses the first invalid field.
 */
export function FormView({form, onChange, getOptions, onSubmit, testID}: Props) {
    const {introduction, fields, values, fieldErrors, formError, rejection, isSubmitting} = form;
    const page = useRef<HTMLElement>(null);
    const showErrors = useEffectEvent((hasFormError: boolean) => {
        const focused = document.activeElement;
        if (hasFormError) {
            page.current?.scrollTo({top: 0});
        } else {
            page.current?.querySelector('.field-error')?.scrollIntoView({block: 'nearest'});
            focusForTyping(page.current?.querySelector<HTMLElement>('[aria-invalid="true"]') ?? null);
        }
        // Screen readers read out a field that gets the focus together with its error.
        const errors = describeFieldErrors(form);
        if (errors && document.activeElement === focused) {
            announce(errors);
        }
    });
    useEffect(() => {
        if (rejection) {
            showErrors(rejection.hasFormError);
        }
    }, [rejection]);
    return (
        <main ref={page} className="page" data-testid={testID}>
            <form className={styles.form} onSubmit={event => event.preventDefault()}>
                {formError && (
                    <div key={formError.count} role="alert" className={`error ${styles.inset}`}>
                        <FormMarkdown value={formError.text} />
                    </div>
                )}
                {introduction && (
                    <div className={styles.inset}>
                        <FormMarkdown value={introduction} />
                    </div>
                )}
                {fields.map(field => (
                    <FormField
                        key={field.name}
                        field={field}
                        value={values[field.name] ?? null}
                        errorText={fieldErrors[field.name]}
                        onChange={onChange}
                        getOptions={getOptions}
                    />
                ))}
                {fields.map(
                    field =>
                        field.type === 'buttons' && (
                            <div key={field.name} className={`${styles.inset} ${styles.buttons}`}>
                                {field.options.map(({text, value}) => (
                                    <Button
                                        key={value}
                                        busy={isSubmitting}
                                        onPress={() => onSubmit?.({[field.name]: value})}
                                    >
                                        {text}
                                    </Button>
                                ))}
                            </div>
                        ),
                )}
            </form>
        </main>
    );
}
