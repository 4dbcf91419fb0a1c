import {afterTyping} from '@platform/typing';
import {submitInteractiveDialog} from '@/actions/integrations/submit_dialog';
import {tell} from '@/alerts/alerts';
import {useDidUpdate} from '@/hooks/use_did_update';
import {useText} from '@/i18n/use_text';
import {commandFailureText} from '@/model/failure_text';
import type {DialogForm, InteractiveDialogRecord} from '@/model/integrations';
import {Alert} from '@/navigation/alert';
import {showModal} from '@/navigation/helpers';
import {useDispatch, useSelector} from '@/store/react';
import type {GlobalState} from '@/store/state';

/**
 * The dialog that an integration has opened in response to the last request from this device. Dialogs for the user's
 * other devices have another trigger id.
 */
function getRequestedDialog({entities}: GlobalState): InteractiveDialogRecord | undefined {
    const {dialog, dialogTriggerId} = entities.integrations;
    return dialog && dialogTriggerId && dialog.trigger_id === dialogTriggerId ? dialog : undefined;
}

/**
 * Opens the dialog that an integration has sent in response to this device, above any screen. A dialog without fields
 * becomes an alert, whose answer is sent from here.
 */
export function InteractiveDialogController() {
    const text = useText();
    const dispatch = useDispatch();
    const requested = useSelector(getRequestedDialog);

    const confirm = (url: string, dialog: DialogForm, submitLabel: string) => {
        const submit = async (cancelled?: true) => {
            const {data, error} = await dispatch(submitInteractiveDialog({...dialog, url, cancelled}));
            if (error || data?.error) {
                Alert.alert('', data?.error || commandFailureText(text, error) || text('apps.error.unknown'));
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
    const open = ({url, dialog}: InteractiveDialogRecord) => {
        if (!dialog) {
            tell('mobile.request.invalid_response');
            return;
        }
        const {title, elements, submit_label} = dialog;
        const submitLabel = submit_label || text('mobile.interactive_dialog.defaultSubmit');
        if (elements.length) {
            const leftButtons = [{id: 'close-dialog', icon: 'close' as const}];
            const rightButtons = [{id: 'submit-dialog', text: submitLabel}];
            showModal('InteractiveDialog', title, {}, {topBar: {leftButtons, rightButtons}});
        } else {
            confirm(url, dialog, submitLabel);
        }
    };
    // The first render is skipped: a dialog that was stored before the app started is outdated.
    useDidUpdate(() => (requested ? afterTyping(() => open(requested)) : undefined), [requested?.trigger_id]);
    return null;
}
