import type {PostProps} from '@/model/posts/types';
import {GARDEN_CARD} from './garden/garden';

/**
 * The props of special posts, such as attachments, by the names that conversations use: `^ card: build-1482`. A URL
 * such as "picture:mochi.png" stands for that of a sample picture. Clients ignore relative URLs of thumbnails and icons, so
 * these begin with "picture:complete/".
 */
export const CARDS: Record<string, PostProps> = {
    'build-1482': {
        attachments: [
            {
                color: 'good',
                title: 'Nightly 1482 is green',
                title_link: 'https://builds.example.org/app/1482',
                text: '412 tests in 3 minutes 8 seconds. The app became **38 kB** smaller.',
                fields: [
                    {title: 'Branch', value: '`main`', short: true},
                    {title: 'Last change', value: 'Old readings find their place', short: true},
                ],
                footer: 'Buildbot',
            },
        ],
    },
    'firmware-failed': {
        attachments: [
            {
                color: 'danger',
                title: 'Firmware 641 failed',
                title_link: 'https://builds.example.org/firmware/641',
                text: '```\nradio.c:212: error: cast increases required alignment\n```',
                footer: 'Buildbot',
            },
        ],
    },
    'firmware-fixed': {
        attachments: [
            {
                color: 'good',
                title: 'Firmware 642 is green again',
                title_link: 'https://builds.example.org/firmware/642',
                footer: 'Buildbot',
            },
        ],
    },
    'thirsty-plants': {
        from_webhook: 'true',
        override_username: 'Sprout',
        attachments: [
            {
                color: 'warning',
                pretext: 'Good morning! Two plants would like a word.',
                title: 'Thirsty today',
                fields: [
                    {title: 'Monstera, second floor', value: '18 %', short: true},
                    {title: 'Basil, kitchen', value: '9 % :scream:', short: true},
                ],
                actions: [
                    {id: 'watered', name: 'Watered them', style: 'good'},
                    {
                        id: 'remind',
                        name: 'Remind me',
                        type: 'select',
                        options: [
                            {text: 'In an hour', value: '1'},
                            {text: 'Tomorrow', value: '24'},
                        ],
                    },
                ],
            },
        ],
    },
    'time-off': {
        attachments: [
            {
                title: 'Planning a holiday?',
                text: 'Ask for time off right here. It takes a minute, and everybody knows.',
                actions: [{id: 'ask', name: 'Ask for time off', style: 'primary', dialog: 'timeoff'}],
            },
        ],
    },
    everything: {
        attachments: [
            {
                color: '#7a3e9d',
                pretext: 'Above the card stands a *pretext*, which may mention @maya.',
                author_name: 'Greenhouse 4',
                author_icon: 'picture:complete/sprig-3.png',
                author_link: 'https://larkfield.example.org/greenhouses/4',
                title: 'A card with everything',
                title_link: 'https://larkfield.example.org/sprig-3',
                thumb_url: 'picture:complete/mochi.png',
                text: 'Text with **markdown**, a [link](https://words.example.org/mulch) and a list:\n\n- one\n- two\n\n```yaml\nmoisture: 17\nlimit: 20\n```',
                fields: [
                    {title: 'Short', value: '17 %', short: true},
                    {title: 'Short too', value: ':thirsty: dry', short: true},
                    {title: 'Long', value: 'A field over the whole width, with `code` in it', short: false},
                    {title: 'Alone', value: 'because nothing follows it', short: true},
                ],
                image_url: 'picture:moisture-week.png',
                footer: 'Sprout, a minute ago',
                footer_icon: 'picture:complete/light-on.png',
                actions: [
                    {id: 'plain', name: 'Plain :seedling:'},
                    {id: 'good', name: 'Good', style: 'good', answer: 'Only **you** can see this answer.'},
                    {id: 'warning', name: 'Open a form', style: 'warning', dialog: 'trial'},
                    {id: 'danger', name: 'Ask first', style: 'danger', dialog: 'pump'},
                    {id: 'colour', name: 'Fails', style: '#0d6e6e', failure: 'The valve does not answer.'},
                    {id: 'off', name: 'Disabled', disabled: true},
                ],
            },
        ],
    },
    survey: {
        attachments: [
            {
                title: 'Three menus',
                text: 'What is chosen stands below the card.',
                actions: [
                    {
                        id: 'day',
                        name: 'Which day?',
                        type: 'select',
                        options: ['Monday', 'Tuesday', 'Friday'].map(text => ({text, value: text.toLowerCase()})),
                        default_option: 'friday',
                    },
                    {id: 'who', name: 'Who?', type: 'select', data_source: 'users'},
                    {id: 'where', name: 'Where?', type: 'select', data_source: 'channels'},
                ],
            },
            {color: 'good', text: 'A second card of the same message.'},
        ],
    },
    'picture-only': {attachments: [{image_url: 'picture:valley-panorama.jpg'}]},
    webhook: {
        from_webhook: 'true',
        override_username: 'Weather Station',
        override_icon_url: 'picture:light-on.png',
    },
    app: {app_bindings: [GARDEN_CARD]},
};
