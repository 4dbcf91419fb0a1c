/*
 * Offers a form for trying out how a client shows fields and handles the possible outcomes of a
 * submission. The name entered decides the outcome: an exception, an error at a field, an error
 * for the whole form, or success. On success and on cancelling, the user gets a message in the
 * channel where the dialog was opened.
 */
import type {DialogElement} from '@/model/integrations';
import {sendEphemeralPost} from '../../rules/posts/ephemeral_post';
import type {Dialog} from './dialogs';

/**
 * Derives the values from the labels: "Sweet corn" gets the value "sweet_corn". A field's
 * `default` has to be such a value, like "summer", not the label.
 */
const createOptions = (...texts: string[]) =>
    texts.map(text => ({text: text, value: text.toLowerCase().replaceAll(' ', '_')}));

/**
 * The subtype doubles as the field's name, so a second field of the same subtype needs its own
 * name in `more`. `more` is spread last and therefore wins, as for the field "Name", which is also
 * made mandatory.
 */
const createTextField = (subtype: string, display_name: string, more: Partial<DialogElement> = {}): DialogElement => ({
    type: 'text',
    subtype,
    display_name,
    name: subtype,
    optional: true,
    ...more,
});

/** A dialog with every kind of field. Some names lead to an error, as the introduction says. */
export const trial: Dialog = {
    isLate: true,
    form: {
        title: 'Apply for a trial',
        introduction_text:
            'Every field that a form can have. Enter **taken** as the name for an error at the field, **full** for one of the whole form, **crash** for a server that breaks down.',
        icon_url: '',
        submit_label: '',
        notify_on_cancel: true,
        state: 'spring',
        elements: [
            createTextField('text', 'Name', {
                name: 'name',
                optional: false,
                min_length: 3,
                max_length: 20,
                placeholder: 'Plot 7',
            }),
            createTextField('email', 'E-mail', {help_text: 'Only for *questions* about the trial.'}),
            createTextField('number', 'Square metres', {default: '40'}),
            createTextField('tel', 'Telephone'),
            createTextField('url', 'Website', {placeholder: 'https://'}),
            createTextField('password', 'Gate code'),
            {
                type: 'textarea',
                name: 'soil',
                display_name: 'Soil',
                optional: true,
                max_length: 200,
                default: 'Sandy, a little sour',
            },
            {
                type: 'select',
                name: 'crop',
                display_name: 'Crop',
                options: createOptions('Tomatoes', 'Peppers', 'Sweet corn'),
            },
            {
                type: 'select',
                name: 'season',
                display_name: 'Season',
                options: createOptions('Spring', 'Summer', 'Autumn'),
                default: 'summer',
            },
            {type: 'select', name: 'helper', display_name: 'Helper', data_source: 'users', optional: true},
            {type: 'select', name: 'reports', display_name: 'Reports go to', data_source: 'channels', optional: true},
            {type: 'radio', name: 'water', display_name: 'Water', options: createOptions('Rain', 'Well', 'Tap')},
            {type: 'bool', name: 'organic', display_name: 'Organic', placeholder: 'No chemicals', default: 'true'},
            {type: 'bool', name: 'terms', display_name: 'Terms', placeholder: 'I have read them', optional: true},
        ],
    },
    submit({chat, user, channel, values}) {
        // Thrown rather than returned, so that it passes through `submitDialog` as an unexpected
        // failure, unlike the two answers below.
        if (values.name === 'crash') {
            throw new Error('A trial form was sent that asks for it.');
        }
        if (values.name === 'taken') {
            // The key has to be the name of an element in the form, so that the client can show
            // the message there.
            return {errors: {name: 'There is a plot with this name already.'}};
        }
        if (values.name === 'full') {
            return {error: 'All plots of this season are taken.'};
        }
        // The submission succeeds without a channel, too; only the message is left out.
        if (channel) {
            // Shows the values just as they arrived, so that one can see whether a client sends
            // "40" or 40.
            const received = JSON.stringify(values, undefined, 4);
            sendEphemeralPost(chat, user, channel, {message: `The garden received:\n\`\`\`json\n${received}\n\`\`\``});
        }
        return {};
    },
    // Runs because the form sets `notify_on_cancel`. It returns nothing, as `submitDialog` answers
    // a cancelled dialog with an empty object itself.
    cancel({chat, user, channel}) {
        if (channel) {
            sendEphemeralPost(chat, user, channel, {message: 'The garden keeps the plot for somebody else.'});
        }
    },
};
