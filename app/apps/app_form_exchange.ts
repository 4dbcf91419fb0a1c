import {expectLink} from '@/actions/links/follow_link';
import {AppCallResponseTypes, AppCallTypes} from '@/model/apps/constants';
import {toAppValues, toChoice, toFormContent} from '@/model/apps/form_fields';
import type {AppCallRequest, AppCallResponse, AppFormRecord} from '@/model/apps/types';
import {type Choice, type FieldValue, type FormContent, type FormValues, getFormId} from '@/model/forms/fields';
import {Form, type FormErrors} from '@/model/forms/form';
import {getFormatText} from '@/store/selectors/settings/format_text';
import type {AppStore} from '@/store/store';
import {latestOnly} from '@/utils/latest_only';
import {askApp, fetchOptions} from './ask_app';
import {doAppCall} from './do_app_call';
import {postEphemeralCallResponseForContext} from './ephemeral_answers';
import {handleAppAnswer} from './handle_app_answer';

interface OpenedForm {
    form: AppFormRecord;
    /** The call with its context. A call of the form itself replaces its path. */
    call: AppCallRequest;
}

const toRefusal = ({error, data}: AppCallResponse): FormErrors => ({error, errors: data?.errors});

/**
 * Manages an open app form: submits it, refreshes its fields and loads the options of its menus. The app can respond
 * with another form, which replaces the current one.
 */
export class AppFormExchange {
    readonly form: Form;
    private record: AppFormRecord;
    private readonly call: AppCallRequest;
    private readonly latestRefresh = latestOnly();

    constructor(
        {form, call}: OpenedForm,
        private readonly store: Pick<AppStore, 'dispatch' | 'getState'>,
        /** Closes the form after a successful submission. */
        private readonly close: () => unknown,
    ) {
        this.record = form;
        this.call = call;
        this.form = new Form(this.getStep(), getFormatText(store.getState()));
    }

    /** Changes a value. If the field has `refresh`, the app is asked for an updated form. */
    change = (name: string, value: FieldValue): void => {
        this.form.change(name, value);
        if (this.record.fields?.some(field => field.name === name && field.refresh)) {
            this.refreshOnSelect(name);
        }
    };

    /** Submits the form. `chosen` holds the value of the pressed submit button. */
    handleSubmit = (chosen?: FormValues): Promise<void> => this.form.submit(this.send, chosen);

    /** Asks the app for the options of a field. The form also shows the error. */
    performLookup = async (name: string, query: string): Promise<{data?: Choice[]; error?: Error}> => {
        const request = this.getRequest(this.form.getState().values, {selected_field: name, query});
        const {data, error} = await this.store.dispatch(fetchOptions(request));
        if (error !== undefined) {
            this.form.setFieldError(name, error);
            return {error: new Error(error)};
        }
        return {data: data.map(toChoice)};
    };

    /** Returns the content of the form that the app has just opened. */
    private getStep(): FormContent {
        return {id: getFormId([this.record, this.getRequest({})]), ...toFormContent(this.record)};
    }

    private getRequest(values: FormValues, more?: Partial<AppCallRequest>): AppCallRequest {
        const {call, record} = this;
        return {...call, ...record.call, context: call.context, values: toAppValues(values), ...more};
    }

    private async refreshOnSelect(selected_field: string) {
        const isLatest = this.latestRefresh();
        const show = this.form.beginRefresh();
        const request = this.getRequest(this.form.getState().values, {selected_field});
        const {data, error} = await this.store.dispatch(askApp(request, AppCallTypes.FORM, 'apps.error.form.refresh'));
        if (!isLatest()) {
            return;
        }
        if (error) {
            this.form.updateErrors(toRefusal(error));
        } else if (data.form) {
            this.record = data.form;
            show(toFormContent(data.form));
        }
    }

    private send = async (values: FormValues): Promise<FormErrors | undefined> => {
        const {dispatch} = this.store;
        const show = this.form.beginRefresh();
        const openLink = dispatch(expectLink());
        const result = await dispatch(doAppCall(this.getRequest(values), AppCallTypes.SUBMIT));
        const answer = result.data
            ? {data: {...result.data, type: result.data.type || AppCallResponseTypes.OK}}
            : result;
        let refusal: FormErrors | undefined;
        await dispatch(
            handleAppAnswer(answer, {
                showText: (text, said) => dispatch(postEphemeralCallResponseForContext(said, text, this.call.context)),
                showError: (_text, error) => {
                    refusal = toRefusal(error);
                },
                openForm: form => {
                    // Ignore the answers to pending refreshes of the previous form.
                    this.latestRefresh();
                    this.record = form;
                    show(this.getStep());
                },
                openLink,
                closeScreen: this.close,
            }),
        );
        return refusal;
    };
}
