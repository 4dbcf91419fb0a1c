import type {ChannelRecord} from '@/model/channels/types';
import type {InteractiveDialogRecord} from '@/model/integrations';
import type {Chat} from '../../chat';
import type {UserRow} from '../../db';
import {notFound} from '../../errors';
import type {Fields} from '../../http';
import {pump} from './pump';
import {timeOff} from './time_off';
import {trial} from './trial';

/** What a user sent back, or closed without sending. */
export interface Submission {
    chat: Chat;
    user: UserRow;
    /** Where the user is. */
    channel?: ChannelRecord;
    /** Element name to value. */
    values: Fields;
}

/** Words for the fields that cannot stay as they are, or for the whole. */
interface DialogAnswer {
    errors?: Record<string, string>;
    error?: string;
}

export interface Dialog {
    form: Omit<InteractiveDialogRecord['dialog'], 'callback_id'>;
    /** Comes only some time after the answer that announces it. */
    isLate?: boolean;
    submit: (submission: Submission) => DialogAnswer;
    /** Called only when the form wants to be notified. */
    cancel?: (submission: Submission) => void;
}

const DIALOGS: Record<string, Dialog> = {timeoff: timeOff, trial, pump};

const DELAY = 400;

function findDialog(name: string): Dialog {
    const dialog = Object.hasOwn(DIALOGS, name) ? DIALOGS[name] : undefined;
    if (!dialog) {
        throw notFound('dialog');
    }
    return dialog;
}

/** Sends the form to the user's devices. The one that asked for it knows it by the trigger's id. */
export function openDialog(chat: Chat, user: UserRow, name: string): string {
    const {form, isLate} = findDialog(name);
    const request: InteractiveDialogRecord = {
        trigger_id: chat.newId(),
        url: `/dialogs/${name}`,
        dialog: {callback_id: name, ...form},
    };
    const send = () => chat.hub.publish('open_dialog', {dialog: JSON.stringify(request)}, {user_id: user.id});
    if (isLate) {
        setTimeout(send, DELAY).unref();
    } else {
        send();
    }
    return request.trigger_id;
}

export function submitDialog(name: string, submission: Submission, isCancelled: boolean): DialogAnswer {
    const dialog = findDialog(name);
    if (isCancelled) {
        dialog.cancel?.(submission);
        return {};
    }
    return dialog.submit(submission);
}
