/*
 * Describes a form for time off and turns its values into a post. The client draws the fields from
 * `form`, and sends the values back under the fields' names, which `submit` reads. It checks them
 * again and either returns errors under the same names or posts in the chosen channel.
 */
import {canRead} from '../../rules/channels/channel_access';
import {createPost} from '../../rules/posts/posts';
import type {Dialog} from './dialogs';

/** A form whose values are posted as a message to the channel that the user chooses in it. */
export const timeOff: Dialog = {
    form: {
        title: 'Time off',
        introduction_text: 'Your request goes to the person you choose. **Public holidays** need no request.',
        icon_url: '',
        submit_label: 'Send',
        notify_on_cancel: false,
        state: '',
        elements: [
            {
                display_name: 'Reason',
                name: 'reason',
                type: 'select',
                placeholder: 'Choose a reason',
                options: ['Holiday', 'Moving house', 'Family', 'Training'].map(text => ({text, value: text})),
            },
            {display_name: 'Days', name: 'days', type: 'text', subtype: 'number', placeholder: '3', max_length: 3},
            {display_name: 'Approved by', name: 'approver', type: 'select', data_source: 'users'},
            {display_name: 'Tell this channel', name: 'channel', type: 'select', data_source: 'channels'},
            {
                display_name: 'Begins',
                name: 'begins',
                type: 'radio',
                default: 'next week',
                options: ['tomorrow', 'next week', 'next month'].map(text => ({text, value: text})),
            },
            {
                display_name: 'Reachable by phone',
                name: 'reachable',
                type: 'bool',
                placeholder: 'Colleagues may call me',
                optional: true,
            },
            {
                display_name: 'Handover',
                name: 'handover',
                type: 'textarea',
                help_text: 'What should others know while you are away?',
                optional: true,
            },
        ],
    },
    submit({chat, user, values}) {
        const {reason, days, approver, channel: channelId, begins, handover} = values;
        // A missing value becomes the text "undefined", which finds no channel and so leads to the
        // error for that field.
        const channel = chat.db.channels.get(String(channelId));
        // Spreading `false` adds nothing, so only failed checks leave a key, and the user sees all
        // errors at once. `!(… > 0)` also catches texts that are no number: "x" becomes `NaN`, for
        // which `<= 0` would be false as well.
        const errors = {
            ...(!(Number(days) > 0) && {days: 'Enter a number of days.'}),
            ...(approver === user.id && {approver: 'Someone else has to approve it.'}),
            ...(!(channel && canRead(chat, user, channel)) && {channel: 'Choose a channel that you can read.'}),
        };
        // A missing channel has already caused an error above. Testing it again tells TypeScript
        // that `channel` is defined below.
        if (!channel || Object.keys(errors).length > 0) {
            return {errors};
        }
        const by = chat.db.users.get(String(approver))?.username;
        createPost(chat, user, {
            channel_id: channel.id,
            message: [`I am off for ${days} days from ${begins} on (${reason}). @${by} knows.`, handover]
                .filter(Boolean)
                .join('\n\n'),
        });
        return {};
    },
};
