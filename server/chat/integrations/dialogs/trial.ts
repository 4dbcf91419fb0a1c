import type {DialogElement} from '@/model/integrations';
import {whisper} from '../../rules/posts/whisper';
import type {Dialog} from './dialogs';

const options = (...texts: string[]) => texts.map(text => ({text, value: text.toLowerCase().replaceAll(' ', '_')}));

const text = (subtype: string, display_name: string, more: Partial<DialogElement> = {}): DialogElement => ({
    type: 'text',
    subtype,
    display_name,
    name: subtype,
    optional: true,
    ...more,
});

/** Every kind of element. What is typed as the name decides how the sending goes. */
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
            text('text', 'Name', {name: 'name', optional: false, min_length: 3, max_length: 20, placeholder: 'Plot 7'}),
            text('email', 'E-mail', {help_text: 'Only for *questions* about the trial.'}),
            text('number', 'Square metres', {default: '40'}),
            text('tel', 'Telephone'),
            text('url', 'Website', {placeholder: 'https://'}),
            text('password', 'Gate code'),
            {
                type: 'textarea',
                name: 'soil',
                display_name: 'Soil',
                optional: true,
                max_length: 200,
                default: 'Sandy, a little sour',
            },
            {type: 'select', name: 'crop', display_name: 'Crop', options: options('Tomatoes', 'Peppers', 'Sweet corn')},
            {
                type: 'select',
                name: 'season',
                display_name: 'Season',
                options: options('Spring', 'Summer', 'Autumn'),
                default: 'summer',
            },
            {type: 'select', name: 'helper', display_name: 'Helper', data_source: 'users', optional: true},
            {type: 'select', name: 'reports', display_name: 'Reports go to', data_source: 'channels', optional: true},
            {type: 'radio', name: 'water', display_name: 'Water', options: options('Rain', 'Well', 'Tap')},
            {type: 'bool', name: 'organic', display_name: 'Organic', placeholder: 'No chemicals', default: 'true'},
            {type: 'bool', name: 'terms', display_name: 'Terms', placeholder: 'I have read them', optional: true},
        ],
    },
    submit({chat, user, channel, values}) {
        if (values.name === 'crash') {
            throw new Error('A trial form was sent that asks for it.');
        }
        if (values.name === 'taken') {
            return {errors: {name: 'There is a plot with this name already.'}};
        }
        if (values.name === 'full') {
            return {error: 'All plots of this season are taken.'};
        }
        if (channel) {
            const received = JSON.stringify(values, undefined, 4);
            whisper(chat, user, channel, {message: `The garden received:\n\`\`\`json\n${received}\n\`\`\``});
        }
        return {};
    },
    cancel({chat, user, channel}) {
        if (channel) {
            whisper(chat, user, channel, {message: 'The garden keeps the plot for somebody else.'});
        }
    },
};
