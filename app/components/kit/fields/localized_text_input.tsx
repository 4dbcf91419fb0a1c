import type {ComponentProps} from 'react';
import type {MessageId} from '@/i18n/messages';
import {useText} from '@/i18n/use_text';
import {Field} from './field';

interface Props extends Omit<ComponentProps<typeof Field>, 'placeholder'> {
    placeholder: {id: MessageId};
}

/** A text field whose placeholder is given by the id of its text. */
export function LocalizedTextInput({placeholder, ...field}: Props) {
    const text = useText();
    return <Field {...field} placeholder={text(placeholder.id)} />;
}
