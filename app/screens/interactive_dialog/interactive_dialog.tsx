import {useRef, useState} from 'react';
import {submitInteractiveDialog} from '@/actions/integrations/submit_dialog';
import {FormView} from '@/components/form/form_view';
import {useFormButtons} from '@/components/form/use_form_buttons';
import {useFormState} from '@/components/form/use_form_state';
import {useKeptValues} from '@/components/form/use_kept_values';
import {useCloseModal} from '@/hooks/use_close_modal';
import {useText} from '@/i18n/use_text';
import {commandFailureText} from '@/model/failure_text';
import {type FormValues, getFormId} from '@/model/forms/fields';
import {Form, type FormErrors} from '@/model/forms/form';
import {useBackHandler, useTopBarButtons} from '@/navigation/screen_context';
import {useStore} from '@/store/react';
import {toFieldSpec, toSubmission} from './dialog_fields';

/**
 * The form that an integration has opened. Cancelling it notifies the integration if the dialog asks for that. The close
 * button discards the values, but they return after Back or a crash.
 */
export function InteractiveDialog() {
    const text = useText();
    const {dispatch, getState} = useStore();
    const close = useCloseModal();
    // The dialog as of when the screen was opened, as the next one replaces it in the store.
    const [{dialog: opened, dialogChannelId, dialogRootId}] = useState(getState().entities.integrations);
    const {url = '', dialog} = opened ?? {};
    const {callback_id = '', state = '', notify_on_cancel = false} = dialog ?? {};
    const elements = dialog?.elements ?? [];
    const [form] = useState(() => {
        const id = getFormId([url, dialog, dialogChannelId, dialogRootId]);
        return new Form({id, introduction: dialog?.introduction_text, fields: elements.map(toFieldSpec)}, text);
    });
    const shown = useFormState(form);
    const forget = useKeptValues(form);
    useFormButtons({
        submitId: 'submit-dialog',
        submitText: dialog?.submit_label || text('mobile.interactive_dialog.defaultSubmit'),
        isSubmitting: shown.isSubmitting,
    });

    // An integration that has received a submission is not notified when the dialog is closed.
    const isSubmitted = useRef(false);
    const send = async (values: FormValues): Promise<FormErrors | undefined> => {
        isSubmitted.current = true;
        const submission = toSubmission(elements, values);
        const {data, error} = await dispatch(submitInteractiveDialog({url, callback_id, state, submission}));
        if (error) {
            isSubmitted.current = false;
            return {error: commandFailureText(text, error)};
        }
        if (data?.error || Object.keys(data?.errors ?? {}).length) {
            return data;
        }
        forget();
        await close();
        return undefined;
    };
    const cancel = () => {
        if (notify_on_cancel && !isSubmitted.current) {
            dispatch(submitInteractiveDialog({url, callback_id, state, cancelled: true}));
        }
        close();
    };
    useBackHandler(cancel, notify_on_cancel);
    useTopBarButtons(id => {
        if (id === 'submit-dialog') {
            form.submit(send);
        } else if (id === 'close-dialog') {
            if (!shown.isSubmitting) {
                forget();
            }
            cancel();
        }
    });

    return <FormView form={shown} onChange={form.change} testID="interactive_dialog.screen" />;
}
