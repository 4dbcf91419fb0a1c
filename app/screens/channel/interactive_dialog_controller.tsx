import {submitInteractiveDialog} from '@/actions/integrations/submit_dialog';
import {alertErrorWithFallback} from '@/alerts/alerts';
import {useDidUpdate} from '@/hooks/use_did_update';
import {useText} from '@/i18n/use_text';
import type {InteractiveDialogRecord} from '@/model/integrations';
import {Alert} from '@/navigation/alert';
import {showModal} from '@/navigation/helpers';
import {useDispatch, useSelector} from '@/store/react';
import type {GlobalState} from '@/store/state';

/** The dialog that an integration opens in answer to what the user did here, as opposed to on another device. */
function getAnswer({entities}: GlobalState): InteractiveDialogRecord | undefined {
    const {dialog, dialogTriggerId} = entities.integrations;
    return dialog?.dialog && dialogTriggerId && dialog.trigger_id === dialogTriggerId ? dialog : undefined;
}

/** Opens dialogs wherever the user is in the app. The server's word of one can come before the answer that awaits it. */
export function InteractiveDialogController() {
    const text = useText();
    const dispatch = useDispatch();
    const answer = useSelector(getAnswer);

    const confirm = ({url, dialog}: InteractiveDialogRecord, submitLabel: string) => {
        const submit = async (cancelled?: true) => {
            const {data, error} = await dispatch(submitInteractiveDialog({...dialog, url, cancelled}));
            if (error || data?.error) {
                alertErrorWithFallback(text, error ?? {message: data?.error}, 'apps.error.unknown');
            }
        };
        Alert.alert(dialog.title, '', [
            {
                text: text('mobile.alert_dialog.alertCancel'),
                style: 'cancel',
                onPress: () => dialog.notify_on_cancel && submit(true),
            },
            {text: submitLabel, onPress: () => submit()},
        ]);
    };
    // One that was there before the app began has been answered, or nobody waits for it any more.
    useDidUpdate(() => {
        if (!answer) {
            return;
        }
        const {title, elements, submit_label} = answer.dialog;
        const submitLabel = submit_label || text('mobile.interactive_dialog.defaultSubmit');
        if (elements?.length) {
            const leftButtons = [{id: 'close-dialog', icon: 'close' as const}];
            const rightButtons = [{id: 'submit-dialog', text: submitLabel}];
            showModal('InteractiveDialog', title, {}, {topBar: {leftButtons, rightButtons}});
        } else {
            confirm(answer, submitLabel);
        }
    }, [answer?.trigger_id]);
    return null;
}
