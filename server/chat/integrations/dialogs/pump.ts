import {whisper} from '../../rules/posts/whisper';
import type {Dialog, Submission} from './dialogs';

const tell =
    (message: string) =>
    ({chat, user, channel}: Submission) => {
        if (channel) {
            whisper(chat, user, channel, {message});
        }
        return {};
    };

/** A question without fields, which also wants to hear a no. */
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
    submit: tell('The pump in greenhouse 4 is off.'),
    cancel: tell('The pump in greenhouse 4 stays on.'),
};
