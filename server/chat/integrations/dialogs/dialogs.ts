import type {ChannelRecord} from '@/model/channels/types';
import type {DialogForm, InteractiveDialogRecord} from '@/model/integrations';
import type {Chat} from '../../chat';
import type {UserRow} from '../../db';
import {notFound} from '../../errors';
import type {Fields} from '../../http';
import {pump} from './pump';
import {timeOff} from './time_off';
import {trial} from './trial';

/** A dialog that a user has submitted or cancelled. */
export interface Submission {
    chat: Chat;
    user: UserRow;
    /** The channel in which the user has opened the dialog. */
    channel?: ChannelRecord;
    /** The entered values by the names of their fields. */
    values: Fields;
}

/** Error messages by the names of the fields, or one for the whole dialog. */
interface DialogAnswer {
    errors?: Record<string, string>;
    error?: string;
}

/** A form that the server opens on the user's devices, and the functions that handle its answer. */
export interface Dialog {
    form: Omit<DialogForm, 'callback_id'>;
    /** Whether the dialog is sent some time after the answer with its trigger id. */
    isLate?: boolean;
    submit: (submission: Submission) => DialogAnswer;
    /** Called only if the form has `notify_on_cancel`. */
    cancel?: (submission: Submission) => void;
}

const DIALOGS: Record<string, Dialog> = {timeoff: timeOff, trial, pump};

const LATE_DIALOG_DELAY_MS = 400;

function getDialog(name: string): Dialog {
    const dialog = Object.hasOwn(DIALOGS, name) ? DIALOGS[name] : undefined;
    if (!dialog) {
        throw notFound('dialog');
    }
    return dialog;
}

/** Sends a dialog to the user's devices, and returns the trigger id for which the device that asked for it waits. */
export function openDialog(chat: Chat, user: UserRow, name: string): string {
    const {form, isLate} = getDialog(name);
    const request: InteractiveDialogRecord = {
        trigger_id: chat.newId(),
        url: `/dialogs/${name}`,
        dialog: {callback_id: name, ...form},
    };
    const send = () => chat.hub.publish('open_dialog', {dialog: JSON.stringify(request)}, {user_id: user.id});
    if (isLate) {
        setTimeout(send, LATE_DIALOG_DELAY_MS).unref();
    } else {
        send();
    }
    return request.trigger_id;
}

/** Passes the user's answer to the dialog. Returns the errors to show in the form, which stays open then. */
export function submitDialog(name: string, submission: Submission, isCancelled: boolean): DialogAnswer {
    const dialog = getDialog(name);
    if (isCancelled) {
        dialog.cancel?.(submission);
        return {};
    }
    return dialog.submit(submission);
}
