import {useId} from 'react';
import {RadioButton, type RadioButtonProps} from './radio_button';

interface Props {
    name: string;
    options?: Array<Omit<RadioButtonProps, 'name' | 'onCheck'>>;
    onSelect?: (value: string) => void;
}

/** Options of which one is chosen. The choice is the caller's to keep, in the options. */
export function RadioButtonGroup({name, options = [], onSelect}: Props) {
    // A screen below may hold a group of the same name, which the browser would take for the same one.
    const group = `${name}-${useId()}`;
    return (
        <div role="radiogroup">
            {options.map(option => (
                <RadioButton key={option.value} {...option} name={group} onCheck={onSelect} />
            ))}
        </div>
    );
}
