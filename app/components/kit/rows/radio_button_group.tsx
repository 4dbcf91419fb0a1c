import {useId} from 'react';
import {RadioButton, type RadioButtonProps} from './radio_button';

interface Props {
    name: string;
    /** The name for screen readers, unless the parent has one. */
    label?: string;
    options?: Array<Omit<RadioButtonProps, 'name' | 'onCheck'>>;
    onSelect?: (value: string) => void;
}

/** A controlled group of radio buttons: the caller sets `checked` in the options. */
export function RadioButtonGroup({name, label, options = [], onSelect}: Props) {
    // The name is unique, because a screen below may have a group with the same name, which the browser would merge.
    const group = `${name}-${useId()}`;
    return (
        <div role="radiogroup" aria-label={label}>
            {options.map(option => (
                <RadioButton key={option.value} {...option} name={group} onCheck={onSelect} />
            ))}
        </div>
    );
}
