/*
 * Shows a list of choices as radio buttons under a common label. The group works with plain
 * strings, so the choices are mapped to their values on the way in, and the chosen string is
 * turned back into its `Choice` before `onChange` is called. The checked button depends on `value`
 * alone, which the parent has to update.
 */
import {type ReactNode, useId} from 'react';
import {FieldLabel} from '@/components/kit/fields/field_label';
import {FieldNotes} from '@/components/kit/fields/field_notes';
import {RadioButtonGroup} from '@/components/kit/rows/radio_button_group';
import type {Choice} from '@/model/forms/fields';
import styles from './form.module.css';

interface Props {
    id: string;
    label: ReactNode;
    options: Choice[];
    /**
     * The `value` of the chosen option. If it is undefined or matches no option, no button is
     * checked.
     */
    value?: string;
    helpText?: ReactNode;
    errorText?: ReactNode;
    onChange: (id: string, choice: Choice) => void;
}

/** A group of radio buttons in a form. */
export function RadioSetting({id, label, options, value, helpText, errorText, onChange}: Props) {
    // Generated instead of derived from `id`, so that it stays unique if two forms on the page
    // have a field of the same name.
    const labelId = useId();
    return (
        <fieldset aria-labelledby={labelId}>
            <div id={labelId} className={`field-label ${styles.inset}`}>
                <FieldLabel>{label}</FieldLabel>
            </div>
            <RadioButtonGroup
                name={id}
                options={options.map(option => ({
                    value: option.value,
                    label: option.text,
                    checked: option.value === value,
                }))}
                onSelect={chosen => {
                    const choice = options.find(option => option.value === chosen);
                    if (choice) {
                        onChange(id, choice);
                    }
                }}
            />
            <div className={styles.inset}>
                <FieldNotes description={helpText} error={errorText} />
            </div>
        </fieldset>
    );
}
