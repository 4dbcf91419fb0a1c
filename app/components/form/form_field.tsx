/*
 * Turns the description of one form field into the matching input. The texts that the inputs share
 * are prepared once, then the field's type selects the component and the stored value is converted
 * to what that component takes. Changes go back through `onChange` under the field's name, and the
 * value itself stays with the parent. The component is memoized, so it renders again only if one
 * of its props changes.
 */
import {memo} from 'react';
import {AutocompleteSelector} from '@/components/autocomplete_selector/autocomplete_selector';
import type {Choice, FieldSpec, FieldValue} from '@/model/forms/fields';
import {BoolSetting} from './bool_setting';
import styles from './form.module.css';
import {FormMarkdown} from './form_markdown';
import {RadioSetting} from './radio_setting';
import {TextSetting} from './text_setting';

/** Searches the options of the select field with that name. */
export type GetOptions = (name: string, query: string) => Promise<{data?: Choice[]; error?: unknown}>;

interface Props {
    field: FieldSpec;
    value: FieldValue;
    /** The error message in markdown. */
    errorText?: string;
    onChange: (name: string, value: FieldValue) => void;
    /** Requests the options of a select field from the app or integration that owns the form. */
    getOptions?: GetOptions;
}

/**
 * The null check is needed because `typeof null` is also 'object'. Arrays pass as well, which a
 * select field with several choices relies on.
 */
const isChoice = (value: FieldValue) => value !== null && typeof value === 'object';

/** A field of a form, rendered by its type. `FormView` renders the submit buttons. */
export const FormField = memo(function FormField({field, value, errorText, onChange, getOptions}: Props) {
    // The name is the key of the field in the form's values, so the inputs get it as their `id` or
    // it is added to their calls here.
    const {name, label, placeholder, description, optional, disabled} = field;
    const helpText = description && <FormMarkdown value={description} />;
    const common = {
        label,
        placeholder,
        optional,
        disabled,
        helpText,
        errorText: errorText && <FormMarkdown value={errorText} />,
    };
    switch (field.type) {
        case 'text':
            return (
                <div className={styles.inset}>
                    <TextSetting
                        {...common}
                        id={name}
                        type={field.subtype}
                        value={String(value ?? '')}
                        maxLength={field.maxLength}
                        onChange={onChange}
                    />
                </div>
            );
        case 'select':
            return (
                <div className={styles.inset}>
                    <AutocompleteSelector
                        {...common}
                        showRequiredAsterisk
                        dataSource={field.dataSource}
                        options={field.options}
                        isMultiselect={field.isMultiselect}
                        selected={isChoice(value) ? value : null}
                        onSelected={(choice: FieldValue) => onChange(name, choice)}
                        getDynamicOptions={getOptions && (query => getOptions(name, query))}
                    />
                </div>
            );
        case 'bool':
            // A field without a value arrives as null and is shown as switched off.
            return <BoolSetting {...common} id={name} value={Boolean(value)} onChange={onChange} />;
        case 'radio':
            return (
                <RadioSetting
                    {...common}
                    id={name}
                    options={field.options}
                    value={isChoice(value) && 'value' in value ? value.value : undefined}
                    onChange={onChange}
                />
            );
        case 'markdown':
            return helpText ? <div className={styles.inset}>{helpText}</div> : null;
        // Fields of type 'buttons' end up here, because `FormView` draws them after all other
        // fields.
        default:
            return null;
    }
});
