import {type ComponentProps, type ReactNode, type Ref, useId} from 'react';
import {FieldNotes} from './field_notes';

interface Props extends Omit<ComponentProps<'input'>, 'onChange' | 'ref'> {
    /** Stands over the field. Without one, the placeholder says what the field is for. */
    label?: ReactNode;
    /** A word on it, under the field. */
    description?: ReactNode;
    /** What is wrong, and what to do. */
    error?: ReactNode;
    /** It grows with what is written. */
    multiline?: boolean;
    /** Beside the text: a pictogram, an icon button. */
    leading?: ReactNode;
    trailing?: ReactNode;
    onChangeText?: (text: string) => void;
    testID?: string;
    ref?: Ref<HTMLInputElement>;
}

/** A text field with all that is said around it. */
export function Field(props: Props) {
    const {label, description, error, multiline, leading, trailing, onChangeText, className, testID, ...input} = props;
    const id = useId();
    const Input = (multiline ? 'textarea' : 'input') as 'input';
    return (
        <div className={className}>
            <label htmlFor={id}>
                {label && <span className="field-label">{label}</span>}
                <span className="field">
                    {leading}
                    <Input
                        aria-label={label ? undefined : input.placeholder}
                        id={id}
                        {...input}
                        aria-invalid={Boolean(error)}
                        aria-describedby={description || error ? `${id}note` : undefined}
                        data-testid={testID}
                        onChange={event => onChangeText?.(event.target.value)}
                    />
                    {trailing}
                </span>
            </label>
            <FieldNotes id={`${id}note`} description={description} error={error} />
        </div>
    );
}
