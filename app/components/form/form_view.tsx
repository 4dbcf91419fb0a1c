import {focusForTyping} from '@platform/focus_for_typing';
import {useEffect, useRef} from 'react';
import {Button} from '@/components/kit/buttons/button';
import type {FieldValue, FormValues} from '@/model/forms/fields';
import type {FormState} from '@/model/forms/form';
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
 * buttons. It scrolls to new errors, and focuses the first invalid field.
 */
export function FormView({form, onChange, getOptions, onSubmit, testID}: Props) {
    const {introduction, fields, values, fieldErrors, formError, isSubmitting} = form;
    const page = useRef<HTMLElement>(null);
    useEffect(() => {
        if (formError) {
            page.current?.scrollTo({top: 0});
        }
    }, [formError]);
    useEffect(() => {
        if (Object.keys(fieldErrors).length) {
            page.current?.querySelector('.field-note[role="alert"]')?.scrollIntoView({block: 'nearest'});
            // Screen readers then read out which field is meant.
            focusForTyping(page.current?.querySelector<HTMLElement>('[aria-invalid="true"]') ?? null);
        }
    }, [fieldErrors]);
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
