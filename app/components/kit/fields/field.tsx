import {type ComponentProps, type ReactNode, type Ref, useId} from 'react';
import {FieldNotes} from './field_notes';

interface Props extends Omit<ComponentProps<'input'>, 'onChange' | 'ref'> {
    /** Shown above the field. Without a label, the placeholder is the field's name for screen readers. */
    label?: ReactNode;
    /** A hint below the field. */
    description?: ReactNode;
    /** An error message below the field. */
    error?: ReactNode;
    /** Renders a text area that grows with its text. */
    multiline?: boolean;
    onChangeText?: (text: string) => void;
    testID?: string;
    ref?: Ref<HTMLInputElement>;
}

/** A text field with its label, hint and error message. */
export function Field(props: Props) {
    const {label, description, error, multiline, onChangeText, className, testID, ...input} = props;
    const id = useId();
    const Input = (multiline ? 'textarea' : 'input') as 'input';
    return (
        <div className={className}>
            <label htmlFor={id}>
                {label && <span className="field-label">{label}</span>}
                <span className="field">
                    <Input
                        aria-label={label ? undefined : input.placeholder}
                        id={id}
                        {...input}
                        aria-invalid={Boolean(error) || input['aria-invalid']}
                        aria-describedby={description || error ? `${id}note` : input['aria-describedby']}
                        data-testid={testID}
                        onChange={event => onChangeText?.(event.target.value)}
                    />
                </span>
            </label>
            <FieldNotes id={`${id}note`} description={description} error={error} />
        </div>
    );
}
