import {type ReactNode, useState} from 'react';
import type {GlyphName} from '@/components/icons/icon_glyphs';
import {Dialog} from '@/components/kit/dialog';
import {useText} from '@/i18n/use_text';
import styles from './choice_row.module.css';
import {RadioButtonGroup} from './radio_button_group';
import {Row} from './row';

export interface ChoiceOption {
    value: string;
    label: string;
    testID?: string;
}

interface ChoicesProps {
    title: string;
    options: readonly ChoiceOption[];
    value: string;
    /** Shown below the options. */
    help?: ReactNode;
    onSelect: (value: string) => void;
}

/** The values of a setting as radio buttons. The title is not shown. */
export const Choices = ({title, options, value, help, onSelect}: ChoicesProps) => (
    <>
        <RadioButtonGroup
            name={title}
            options={options.map(option => ({...option, checked: option.value === value}))}
            onSelect={onSelect}
        />
        {help && <p className={`field-note ${styles.help}`}>{help}</p>}
    </>
);

interface Props extends Omit<ChoicesProps, 'onSelect'> {
    icon?: GlyphName;
    /** The title of the dialog. By default, that of the row. */
    question?: string;
    /** Shown in the row instead of the current choice. */
    description?: ReactNode;
    /** Shown in the dialog instead of the options if the setting can't be changed. */
    disabledReason?: string;
    onSave: (value: string) => void;
    testID?: string;
    /** The prefix for the test ids of the dialog. By default, that of the row. */
    dialogTestID?: string;
}

/** A setting with a few values. The row shows the current value, and a press opens a dialog to change it. */
export function ChoiceRow(props: Props) {
    const {icon, title, question = title, options, value, help, disabledReason, onSave, testID} = props;
    const {dialogTestID = testID} = props;
    const text = useText();
    const [isOpen, setOpen] = useState(false);
    const [chosen, setChosen] = useState(value);
    const chosenLabel = options.find(option => option.value === value)?.label;

    const cancel = {
        text: text('mobile.notification_settings.modal_cancel'),
        style: 'cancel' as const,
        testID: dialogTestID && `${dialogTestID}_modal_cancel.button`,
    };
    const save = {
        text: text('mobile.notification_settings.modal_save'),
        onPress: () => onSave(chosen),
        testID: dialogTestID && `${dialogTestID}_modal_save.button`,
    };
    return (
        <>
            <Row
                icon={icon}
                title={title}
                description={props.description ?? chosenLabel}
                onPress={() => {
                    setChosen(value);
                    setOpen(true);
                }}
                testID={testID && `${testID}.action`}
            />
            {isOpen && (
                <Dialog
                    title={question}
                    text={disabledReason}
                    actions={disabledReason ? [cancel] : [cancel, save]}
                    onGone={() => setOpen(false)}
                    testID={dialogTestID && `${dialogTestID}.modal`}
                >
                    {!disabledReason && (
                        <Choices title={title} options={options} value={chosen} help={help} onSelect={setChosen} />
                    )}
                </Dialog>
            )}
        </>
    );
}
