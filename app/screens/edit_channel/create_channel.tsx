/*
 * Shows the form for a new channel and sends it. The texts and the chosen type live together in
 * one kept form, which the radio buttons and the channel form both change by merging their part
 * into the whole. The create button sits in the top bar, outside this component's markup, so an
 * effect keeps it up to date and its presses come back by id. Creating replaces the form with a
 * spinner until the request is over.
 */
import {dismissKeyboard} from '@platform/keyboard';
import {letTypeAhead} from '@platform/typed_ahead';
import {useEffect, useState} from 'react';
import {handleCreateChannel} from '@/actions/channels/create_channel';
import {ErrorText} from '@/components/kit/fields/error_text';
import {RadioButtonGroup} from '@/components/kit/rows/radio_button_group';
import {SectionHeader} from '@/components/kit/rows/row';
import {LoadingSpinner} from '@/components/kit/states/loading_spinner';
import {useFormTexts} from '@/hooks/use_form_texts';
import {useIsMounted} from '@/hooks/use_is_mounted';
import {useSubmission} from '@/hooks/use_submission';
import {useText} from '@/i18n/use_text';
import {ViewTypes} from '@/model/views';
import {dismissModal, setButtons, showMainScreen} from '@/navigation/helpers';
import {useComponentId, useTopBarButtons} from '@/navigation/screen_context';
import type {ScreenProps} from '@/navigation/screens';
import {useDispatch, useSelector} from '@/store/react';
import {getCurrentTeamId} from '@/store/selectors/current';
import {ChannelForm, type ChannelTexts} from './channel_form';
import styles from './channel_form.module.css';

/**
 * Value, label and test id of each radio button. `as const` keeps the values as the literals `O`
 * and `P` instead of plain strings.
 */
const CHANNEL_TYPES = [
    ['O', 'channel_modal.type.public', 'edit_channel_info.type.public.action'],
    ['P', 'channel_modal.type.private', 'edit_channel_info.type.private.action'],
] as const;

/** Creates a channel in the current team and opens it. `channelType` is the type that is selected at first. */
export function CreateChannel({channelType = 'O', categoryId}: ScreenProps['CreateChannel']) {
    const text = useText();
    const dispatch = useDispatch();
    const componentId = useComponentId();
    const currentTeamId = useSelector(getCurrentTeamId);
    // Another team can become current while the form is open. What is written for one must not go to the other.
    const [teamId] = useState(currentTeamId);
    // An unfinished private channel must not return as a public one. The device keeps only what differs from the first
    // texts, so each first type has a form of its own.
    const formId = `create_channel ${channelType} ${teamId}`;
    const {texts, change, forget} = useFormTexts<ChannelTexts & {type: string}>(formId, {
        type: channelType,
        display_name: '',
        purpose: '',
        header: '',
    });
    // The kept type is a plain string, so it is narrowed here: whatever isn't `P` counts as `O`.
    const type = texts.type === 'P' ? 'P' : 'O';
    const isMounted = useIsMounted();
    const {isSending, error, submit} = useSubmission(forget);

    const label = text('mobile.create_channel');
    // Governs the button as well as Enter in the name. It turns false while a request runs, so
    // that a second one isn't started.
    const enabled = texts.display_name.length >= ViewTypes.MIN_CHANNELNAME_LENGTH && !isSending;
    // The dependencies are plain values, so typing updates the top bar only when `enabled` flips,
    // not at each key.
    useEffect(() => {
        const button = {id: 'create-channel', text: label, testID: 'create_channel.create.button', enabled};
        setButtons(componentId, {rightButtons: [button]});
    }, [componentId, label, enabled]);

    const create = async () => {
        dismissKeyboard();
        // `type` has to follow the spread, so that the narrowed value replaces the plain string
        // from the form.
        const draft = {...texts, type, team_id: teamId} as const;
        // Not awaited yet, because `letTypeAhead` needs the promise while the request is still
        // running.
        const creating = submit(() => dispatch(handleCreateChannel(draft, categoryId, isMounted)));
        letTypeAhead(creating);
        // After a failure the screen stays open, and the form comes back with the error above it.
        if (await creating) {
            showMainScreen();
        }
    };
    useTopBarButtons(id => {
        if (id === 'create-channel') {
            create();
        } else if (id === 'close-new-channel') {
            // Closing during a request keeps the texts, since the request can still fail and they
            // would be lost.
            if (!isSending) {
                forget();
            }
            dismissKeyboard();
            dismissModal({componentId});
        }
    });

    // The spinner unmounts the form, but the texts outlast it because the hooks above hold them,
    // not the fields.
    return isSending ? (
        <LoadingSpinner />
    ) : (
        <main className="page" data-testid="create_channel.screen">
            <ErrorText error={error} className={styles.error} testID="edit_channel_info.error.text" />
            <SectionHeader>{text('channel_modal.channelType')}</SectionHeader>
            <RadioButtonGroup
                name="type"
                label={text('channel_modal.channelType')}
                options={CHANNEL_TYPES.map(([value, label, testID]) => ({
                    value,
                    label: text(label),
                    checked: type === value,
                    testID,
                }))}
                onSelect={chosen => change({...texts, type: chosen})}
            />
            <ChannelForm
                texts={texts}
                onChange={changed => change({...texts, ...changed})}
                onEnter={() => enabled && create()}
            />
        </main>
    );
}
