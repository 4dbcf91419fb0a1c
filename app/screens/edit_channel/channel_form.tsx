import {useRef} from 'react';
import {Autocomplete} from '@/components/autocomplete/autocomplete';
import {Field} from '@/components/kit/fields/field';
import {FieldLabel} from '@/components/kit/fields/field_label';
import {isSendKey} from '@/components/kit/fields/send_key';
import {useFirstField} from '@/hooks/use_first_field';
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
    const nameField = useRef<HTMLInputElement>(null);
    const header = useRef<HTMLInputElement>(null);
    useFirstField(onlyHeader ? header : nameField, isNameSaved && !onlyHeader);
    const change = (name: keyof ChannelTexts) => (value: string) => onChange({...texts, [name]: value});
    const plain = {autoCapitalize: 'none', autoCorrect: 'off'} as const;
    return (
        <form className={styles.form} onSubmit={event => event.preventDefault()}>
            {!onlyHeader && (
                <>
                    <Field
                        {...plain}
                        ref={nameField}
                        label={text('channel_modal.name')}
                        value={texts.display_name}
                        maxLength={ViewTypes.MAX_CHANNELNAME_LENGTH}
                        placeholder={text('channel_modal.nameEx')}
                        onChangeText={change('display_name')}
                        onKeyDown={event => isSendKey(event) && onEnter()}
                        data-text-box
                        testID="edit_channel_info.name.input"
                    />
                    <Field
                        {...plain}
                        multiline
                        label={<FieldLabel optional>{text('channel_modal.purpose')}</FieldLabel>}
                        value={texts.purpose}
                        placeholder={text('channel_modal.purposeEx')}
                        description={text('channel_modal.descriptionHelp')}
                        onChangeText={change('purpose')}
                        testID="edit_channel_info.purpose.input"
                    />
                </>
            )}
            <div>
                <Autocomplete field={header} value={texts.header} onChangeText={change('header')} />
                <Field
                    {...plain}
                    ref={header}
                    multiline
                    label={<FieldLabel optional>{text('channel_modal.header')}</FieldLabel>}
                    value={texts.header}
                    placeholder={text('channel_modal.headerEx')}
                    description={text('channel_modal.headerHelp')}
                    onChangeText={change('header')}
                    data-text-box={onlyHeader || undefined}
                    testID="edit_channel_info.header.input"
                />
            </div>
        </form>
    );
}
