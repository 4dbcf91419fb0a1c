/*
 * Connects one `AppFormExchange` to the shared form view: the exchange holds the form and handles
 * changes, lookups and submission, while hooks mirror its state, keep the values and set up the
 * top bar's buttons.
 */
import {useState} from 'react';
import {AppFormExchange} from '@/apps/app_form_exchange';
import {FormView} from '@/components/form/form_view';
import {useFormButtons} from '@/components/form/use_form_buttons';
import {useFormState} from '@/components/form/use_form_state';
import {useKeptValues} from '@/components/form/use_kept_values';
import {useCloseModal} from '@/hooks/use_close_modal';
import {useText} from '@/i18n/use_text';
import {useTopBarButtons} from '@/navigation/screen_context';
import type {ScreenProps} from '@/navigation/screens';
import {getStore} from '@/store/store_holder';

/**
 * Shows a form of the apps framework. `AppFormExchange` submits it to the app. The close button discards the values, but
 * they return after Back or a crash.
 */
export function AppForm(props: ScreenProps['AppForm']) {
    const text = useText();
    const handleHide = useCloseModal();
    const finish = () => {
        // `forget` is declared further down, so `finish` must not be called before this first
        // render has got past that line.
        forget();
        return handleHide();
    };
    // The initializer runs once, so a single exchange lives as long as the screen. It keeps the
    // props and `finish` of the first render.
    const [exchange] = useState(() => new AppFormExchange(props, getStore(), finish));
    const form = useFormState(exchange.form);
    const forget = useKeptValues(exchange.form, exchange.change);

    const hasButtons = form.fields.some(({type}) => type === 'buttons');
    useFormButtons({
        submitId: 'submit-form',
        submitText: hasButtons ? undefined : text('mobile.interactive_dialog.defaultSubmit'),
        isSubmitting: form.isSubmitting,
    });
    useTopBarButtons(id => {
        if (id === 'submit-form') {
            exchange.handleSubmit();
        } else if (id === 'close-dialog') {
            // Closing during a submission leaves the kept values in place, as its outcome is still
            // open. `finish` drops them.
            if (!form.isSubmitting) {
                forget();
            }
            handleHide();
        }
    });

    return (
        <FormView
            form={form}
            onChange={exchange.change}
            onSubmit={exchange.handleSubmit}
            getOptions={exchange.performLookup}
            testID="app_form.screen"
        />
    );
}
