import {validateBindings} from '@/model/apps/bindings';
import type {AppBindingRecord, AppFormRecord} from '@/model/apps/types';
import type {AppsState} from '@/store/state';
import type {ById} from '@/utils/records';
import {put} from '@/utils/records';
import {combineReducers, type NoData, slice} from '../slice';

export interface AppsTypes {
    RECEIVED_APP_BINDINGS: {data?: AppBindingRecord[] | null};
    RECEIVED_THREAD_APP_BINDINGS: {data: {bindings?: AppBindingRecord[] | null; channelID?: string}};
    CLEAR_APP_BINDINGS: NoData;
    CLEAR_THREAD_APP_BINDINGS: NoData;
    /** The form of a command in the current channel or, with "RHS", in the open thread of another channel. */
    RECEIVED_APP_COMMAND_FORM: {data: {form: AppFormRecord; location: string}};
    RECEIVED_APP_RHS_COMMAND_FORM: {data: {form: AppFormRecord; location: string}};
}

type Forms = ById<AppFormRecord>;
type FormIn = {data: {form: AppFormRecord; location: string}};

const empty = <T>(list: T[]): T[] => (list.length ? [] : list);
const noForms = (forms: Forms): Forms => (Object.keys(forms).length ? {} : forms);
const addForm = (forms: Forms, {data}: FormIn): Forms => put(forms, data.location, data.form);

function receive(stored: AppBindingRecord[], sent: AppBindingRecord[] | null | undefined) {
    const valid = validateBindings(sent);
    return valid.length ? valid : empty(stored);
}

/** The valid bindings of the current channel, by `validateBindings`. */
export const bindings = slice<AppBindingRecord[]>([], {
    RECEIVED_APP_BINDINGS: (stored, {data}) => receive(stored, data),
    CLEAR_APP_BINDINGS: empty,
});

/** The forms of commands by the command's location. Removed when new bindings arrive. */
export const bindingsForms = slice<Forms>(
    {},
    {
        RECEIVED_APP_COMMAND_FORM: addForm,
        RECEIVED_APP_BINDINGS: noForms,
        CLEAR_APP_BINDINGS: noForms,
    },
);

/** Like `bindings`, but for the open thread of another channel. */
export const threadBindings = slice<AppBindingRecord[]>([], {
    RECEIVED_THREAD_APP_BINDINGS: (stored, {data}) => receive(stored, data.bindings),
    CLEAR_THREAD_APP_BINDINGS: empty,
});

export const threadBindingsChannelId = slice('', {
    RECEIVED_THREAD_APP_BINDINGS: (_, {data}) => data.channelID ?? '',
    CLEAR_THREAD_APP_BINDINGS: () => '',
});

export const threadBindingsForms = slice<Forms>(
    {},
    {
        RECEIVED_APP_RHS_COMMAND_FORM: addForm,
        RECEIVED_THREAD_APP_BINDINGS: noForms,
        CLEAR_THREAD_APP_BINDINGS: noForms,
    },
);

/** The app bindings of the current channel, and those of an open thread of another channel. */
export const apps = combineReducers<AppsState>({
    bindings,
    bindingsForms,
    threadBindings,
    threadBindingsChannelId,
    threadBindingsForms,
});
