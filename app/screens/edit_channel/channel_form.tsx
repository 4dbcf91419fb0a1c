import {useRef, useState} from 'react';
import {Autocomplete} from '@/components/autocomplete/autocomplete';
import {Field} from '@/components/kit/fields/field';
import {FieldLabel} from '@/components/kit/fields/field_label';
import {isSendKey} from '@/components/kit/fields/send_key';
import {useFirstField} from '@/hooks/use_first_field';
import {useScreenState} from '@/hooks/use_screen_state';
import {useText} from '@/i18n/use_text';
import {ViewTypes} from '@/model/views';
import styles from './channel_form.module.css';

export type ChannelTexts = Record<'display_name' | 'purpose' | 'header', string>;

interface Props {
    texts: ChannelTexts;
    /** Conversations have no name and purpose of their own. */
    onlyHeader?: boolean;
    /** Whether the channel has this name. */
    isNameSaved?: boolean;
    onChange: (texts: ChannelTexts) => void;
    /** Called for Enter in the name on a physical keyboard. */
    onEnter: () => void;
}

/** The form for the name, purpose and header of a channel. */
export function ChannelForm({texts, onlyHeader = false, isNameSaved = false, onChange, onEnter}: Props) {
    const text = useText();
    const fields = {
        display_name: useRef<HTMLInputElement>(null),
        purpose: useRef<HTMLInputElement>(null),
        header: useRef<HTMLInputElement>(null),
    };
    // The form is removed while it is being sent. If the server refuses it, the user goes on in the same field.
    const [current, setCurrent] = useScreenState<keyof ChannelTexts>('field', onlyHeader ? 'header' : 'display_name');
    const [first] = useState(current);
    useFirstField(fields[first], isNameSaved && first === 'display_name');
    const change = (name: keyof ChannelTexts) => (value: string) => onChange({...texts, [name]: value});
    const bind = (name: keyof ChannelTexts) =>
        ({
            ref: fields[name],
            value: texts[name],
            autoCapitalize: 'none',
            autoCorrect: 'off',
            onChangeText: change(name),
            onFocus: () => setCurrent(name),
            // Keys that are pressed beside the fields go where the user wrote last.
            'data-text-box': name === current || undefined,
        }) as const;
    return (
        <form className={styles.form} onSubmit={event => event.preventDefault()}>
            {!onlyHeader && (
                <>
                    <Field
                        {...bind('display_name')}
                        label={text('channel_modal.name')}
                        maxLength={ViewTypes.MAX_CHANNELNAME_LENGTH}
                        placeholder={text('channel_modal.nameEx')}
                        onKeyDown={event => isSendKey(event) && onEnter()}
                        testID="edit_channel_info.name.input"
                    />
                    <Field
                        {...bind('purpose')}
                        multiline
                        label={<FieldLabel optional>{text('channel_modal.purpose')}</FieldLabel>}
                        placeholder={text('channel_modal.purposeEx')}
                        description={text('channel_modal.descriptionHelp')}
                        testID="edit_channel_info.purpose.input"
                    />
                </>
            )}
            <div>
                <Autocomplete field={fields.header} value={texts.header} onChangeText={change('header')} />
                <Field
                    {...bind('header')}
                    multiline
                    label={<FieldLabel optional>{text('channel_modal.header')}</FieldLabel>}
                    placeholder={text('channel_modal.headerEx')}
                    description={text('channel_modal.headerHelp')}
                    testID="edit_channel_info.header.input"
                />
            </div>
        </form>
    );
}
