/*
 * Renders a text field whose placeholder is a message ID, translated on each render, and whose
 * changes arrive as plain text instead of events. Other attributes are spread first, so those set
 * here win over them.
 */
import type {ComponentProps, Ref} from 'react';
import type {MessageId} from '@/i18n/messages';
import {useText} from '@/i18n/use_text';
import {concatStyles, createStyleSheet} from '@/styles/style_sheet';

interface Props extends Omit<ComponentProps<'input'>, 'placeholder' | 'onChange' | 'ref'> {
    placeholder?: MessageId;
    onChangeText?: (text: string) => void;
    /** The field grows with its text. */
    multiline?: boolean;
    testID?: string;
    /**
     * With `multiline` the element is a textarea, so callers can rely only on members that both
     * kinds of field have.
     */
    ref?: Ref<HTMLInputElement>;
}

const styles = createStyleSheet({
    // Phones zoom in on fields whose text is any smaller.
    input: {minWidth: 0, fontSize: 16, '&::placeholder': {color: 'inherit', opacity: 0.75}},
    multiline: {fieldSizing: 'content', resize: 'none'},
});

export function LocalizedTextInput({placeholder, onChangeText, multiline, className, testID, ...rest}: Props) {
    const text = useText();
    // The cast lets one JSX tag stand for both elements, with the props of an input.
    const Field = (multiline ? 'textarea' : 'input') as 'input';
    return (
        <Field
            {...rest}
            placeholder={placeholder && text(placeholder)}
            onChange={event => onChangeText?.(event.target.value)}
            className={concatStyles(styles.input, multiline && styles.multiline, className)}
            data-testid={testID}
        />
    );
}
