/*
 * Adapts the shared `Field` to a form: it adds the field's `id` to each change and translates the
 * type of text into input attributes. The text is held by the parent, which has to pass each
 * change back as `value`.
 */
import type {ComponentProps, ReactNode} from 'react';
import {Field} from '@/components/kit/fields/field';
import {FieldLabel} from '@/components/kit/fields/field_label';
import type {TextType} from '@/model/forms/fields';

interface Props {
    id: string;
    label: ReactNode;
    value: string;
    /**
     * Without a type, 'input' is used, which has no extra attributes. Only 'textarea' gives
     * several lines.
     */
    type?: TextType;
    /**
     * For a password, 'new-password' replaces this, because the attributes of the type are spread
     * after it.
     */
    autoComplete?: string;
    optional?: boolean;
    placeholder?: string;
    helpText?: ReactNode;
    errorText?: ReactNode;
    /** The id of an error message elsewhere on the screen that is about this field. */
    errorId?: string;
    disabled?: boolean;
    maxLength?: number;
    /**
     * Receives a string even for the type 'number', which only asks for a numeric keyboard and
     * doesn't convert or check the text.
     */
    onChange: (id: string, text: string) => void;
    testID?: string;
}

/** The input attributes for special types of text. */
const INPUT_PROPS: Partial<Record<TextType, ComponentProps<'input'>>> = {
    email: {inputMode: 'email'},
    number: {inputMode: 'numeric'},
    tel: {inputMode: 'tel'},
    url: {inputMode: 'url'},
    password: {type: 'password', autoComplete: 'new-password'},
};

/** A text field in a form. */
export const TextSetting = (props: Props) => (
    <Field
        autoCapitalize="none"
        autoCorrect="off"
        autoComplete={props.autoComplete}
        {...INPUT_PROPS[props.type ?? 'input']}
        multiline={props.type === 'textarea'}
        label={<FieldLabel optional={props.optional}>{props.label}</FieldLabel>}
        value={props.value}
        placeholder={props.placeholder}
        maxLength={props.maxLength}
        disabled={props.disabled}
        description={props.helpText}
        error={props.errorText}
        aria-invalid={props.errorId !== undefined}
        aria-describedby={props.errorId}
        onChangeText={text => props.onChange(props.id, text)}
        testID={props.testID}
    />
);
