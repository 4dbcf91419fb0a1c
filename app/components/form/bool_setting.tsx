/*
 * Shows a boolean as a switch row with its help and error texts below. It keeps no state of its
 * own: a press only calls `onChange` with the `id`, and the parent has to pass the new `value`
 * back.
 */
import type {ReactNode} from 'react';
import {FieldLabel} from '@/components/kit/fields/field_label';
import {FieldNotes} from '@/components/kit/fields/field_notes';
import {SwitchRow} from '@/components/kit/rows/switch_row';
import styles from './form.module.css';

interface Props {
    id: string;
    label?: ReactNode;
    value: boolean;
    /**
     * Has an effect only together with a `label`, since a `placeholder` that serves as the title
     * is not wrapped in a `FieldLabel`.
     */
    optional?: boolean;
    /** Explains what the setting does when it is on. Without a `label`, this is the title. */
    placeholder?: string;
    helpText?: ReactNode;
    errorText?: ReactNode;
    disabled?: boolean;
    onChange: (id: string, value: boolean) => void;
}

/** A switch in a form. */
export const BoolSetting = ({id, label, optional, placeholder, helpText, errorText, ...setting}: Props) => (
    <div>
        <SwitchRow
            title={label ? <FieldLabel optional={optional}>{label}</FieldLabel> : placeholder}
            description={label && placeholder}
            checked={setting.value}
            disabled={setting.disabled}
            onChange={checked => setting.onChange(id, checked)}
        />
        <div className={styles.inset}>
            <FieldNotes description={helpText} error={errorText} />
        </div>
    </div>
);
