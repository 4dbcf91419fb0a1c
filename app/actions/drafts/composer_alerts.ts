import type {QuestionText} from '@/model/composer/questions';
import type {Thunk} from '@/store/store';

/* The alerts and questions when a message is sent. A question resolves to whether the user has confirmed. */

/** Asks whether to send a message without the files that could not be uploaded. */
export const alertAttachmentFail =
    (): Thunk<Promise<boolean>> =>
    (_dispatch, _getState, {ask}) =>
        ask({
            title: 'mobile.post_textbox.uploadFailedTitle',
            text: 'mobile.post_textbox.uploadFailedDesc',
            accept: 'mobile.channel_info.alertYes',
            decline: 'mobile.channel_info.alertNo',
        });

const BUTTONS = {
    accept: 'mobile.post_textbox.entire_channel.confirm',
    decline: 'mobile.post_textbox.entire_channel.cancel',
} as const;

/** Asks whether to send a message that notifies everybody in the channel. */
export const alertChannelWideMention =
    (message: QuestionText): Thunk<Promise<boolean>> =>
    (_dispatch, _getState, {ask}) =>
        ask({...BUTTONS, ...message, title: 'mobile.post_textbox.entire_channel.title'});

/** Asks whether to send a message that notifies the members of groups. */
export const alertSendToGroups =
    (message: QuestionText): Thunk<Promise<boolean>> =>
    (_dispatch, _getState, {ask}) =>
        ask({...BUTTONS, ...message, title: 'mobile.post_textbox.groups.title'});

/** Shows the error message of a slash command. */
export const alertSlashCommandFailed =
    (message: string): Thunk =>
    (_dispatch, _getState, {tell}) =>
        tell({title: 'mobile.commands.error_title', text: 'apps.error.unknown', error: {message}});
