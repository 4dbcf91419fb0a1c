import type {PostProps} from '@/model/posts/types';

/** What the programs write: cards instead of words. */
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
};
