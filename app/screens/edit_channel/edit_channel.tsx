import {dismissKeyboard} from '@platform/keyboard';
import {useEffect, useState} from 'react';
import {patchChannel} from '@/actions/channels/edit_channel';
import {getChannel} from '@/actions/channels/load_channel';
import {ErrorText} from '@/components/kit/fields/error_text';
import {LoadingSpinner} from '@/components/kit/states/loading_spinner';
import {useFormTexts} from '@/hooks/use_form_texts';
import {useSubmission} from '@/hooks/use_submission';
import {useText} from '@/i18n/use_text';
import {isConversation} from '@/model/channels/channels';
import type {ChannelRecord} from '@/model/channels/types';
import {closeMainSidebar} from '@/model/events';
import {serverErrorId} from '@/model/server_error';
import {popTopScreen, setButtons} from '@/navigation/helpers';
import {useBackHandler, useComponentId, useTopBarButtons} from '@/navigation/screen_context';
import {useDispatch, useSelector} from '@/store/react';
import {getCurrentChannel} from '@/store/selectors/channels/channels';
import {parseJson} from '@/utils/json';
import {getChanges} from '@/utils/records';
import {ChannelForm, type ChannelTexts} from './channel_form';
import styles from './channel_form.module.css';
import {validateChannelName} from './validate_channel_name';

const ARCHIVED_ERROR = 'store.sql_channel.update.archived_channel.app_error';

/** Like `useFormTexts`, but an unsaved text is dropped if somebody has changed the saved one, which it must not undo. */
function useChannelTexts(channel?: ChannelRecord) {
    const saved: ChannelTexts = {
        display_name: channel?.display_name ?? '',
        purpose: channel?.purpose ?? '',
        header: channel?.header ?? '',
    };
    const form = useFormTexts(`edit_channel ${channel?.id}`, {...saved, before: ''});
    const {before, ...texts} = form.texts;
    return {
        saved,
        texts: {...texts, ...getChanges(saved, parseJson<ChannelTexts>(before) ?? {})},
        change: (next: ChannelTexts) => form.change({...next, before: JSON.stringify(saved)}),
        forget: form.forget,
    };
}

/**
 * Edits the name, purpose and header of the current channel, or only the header of a direct or group channel. Unsaved
 * texts return when the screen is opened again, except for a name that the user has given up with Back: the next change of
 * the header would save it, too.
 */
export function EditChannel() {
    const text = useText();
    const dispatch = useDispatch();
    const componentId = useComponentId();
    const current = useSelector(getCurrentChannel);
    // The channel as it was when the screen was opened. Another one can become current meanwhile.
    const [channel] = useState(current);
    const onlyHeader = channel !== undefined && isConversation(channel);
    const {saved, texts, change, forget} = useChannelTexts(channel);
    const {isSending, error, setError, submit} = useSubmission(forget);

    const label = text('mobile.edit_channel');
    // Only these are sent, as somebody else may have changed the other texts since.
    const changes = getChanges(texts, saved);
    const isNameSaved = texts.display_name === saved.display_name;
    const enabled = Object.keys(changes).length > 0 && !isSending;
    useEffect(() => {
        const button = {id: 'edit-channel', text: label, testID: 'edit_channel.save.button', enabled};
        setButtons(componentId, {rightButtons: [button]});
    }, [componentId, label, enabled]);

    const send = async (id: string) => {
        const result = await dispatch(patchChannel(id, changes));
        if (serverErrorId(result.error) === ARCHIVED_ERROR) {
            dispatch(getChannel(id));
        }
        return result;
    };
    const save = async () => {
        dismissKeyboard();
        const nameError = onlyHeader ? undefined : validateChannelName(texts.display_name);
        if (!channel || nameError) {
            setError(nameError && text(nameError.id, nameError.values));
            return;
        }
        if (await submit(() => send(channel.id))) {
            closeMainSidebar();
            popTopScreen(componentId);
        }
    };
    useTopBarButtons(id => {
        if (id === 'edit-channel') {
            save();
        }
    });
    useBackHandler(() => {
        change({...texts, display_name: saved.display_name});
        popTopScreen(componentId);
    }, !isNameSaved && !isSending);

    return isSending ? (
        <LoadingSpinner />
    ) : (
        <main className="page" data-testid="edit_channel.screen">
            <ErrorText error={error} className={styles.error} testID="edit_channel_info.error.text" />
            <ChannelForm
                texts={texts}
                onlyHeader={onlyHeader}
                isNameSaved={isNameSaved}
                onChange={change}
                onEnter={() => enabled && save()}
            />
        </main>
    );
}
