/*
 * Asks for a confirmation, and answers either button with a message that only this user sees.
 */
import {sendEphemeralPost} from '../../rules/posts/ephemeral_post';
import type {Dialog, Submission} from './dialogs';

const replyWith =
    (message: string) =>
    ({chat, user, channel}: Submission) => {
        // Without a channel there is no place for the message, but the dialog is still answered.
        if (channel) {
            sendEphemeralPost(chat, user, channel, {message});
        }
        // No errors, so the form closes.
        return {};
    };

/** A confirmation without fields, which also handles "Cancel". */
export const pump: Dialog = {
    form: {
        title: 'Switch off the pump in greenhouse 4?',
        introduction_text: '',
        icon_url: '',
        submit_label: 'Switch off',
        notify_on_cancel: true,
        state: 'greenhouse-4',
        elements: [],
    },
    submit: replyWith('The pump in greenhouse 4 is off.'),
    cancel: replyWith('The pump in greenhouse 4 stays on.'),
};
