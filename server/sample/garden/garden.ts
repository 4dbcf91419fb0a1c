/*
 * Defines a sample app whose commands, menu items and buttons lead to different kinds of answers,
 * errors and odd ones included. Bindings carry a path such as "/water", and the handlers in
 * `calls` are keyed by that path plus a step, such as "/water/submit" or "/order/form".
 * `getBindings` puts the bindings together for one user and channel, and leaves out the menus for
 * users in `hiddenFor`, which "/menus/submit" changes. The order form and the web pages come from
 * their own modules and are plugged in here.
 */
import {setTimeout as sleep} from 'node:timers/promises';
import type {AppBindingRecord} from '@/model/apps/types';
import {type App, refreshBindings} from '../../chat/integrations/apps';
import {getReadablePost} from '../../chat/rules/channels/channel_access';
import {createOrderForm, orderCalls} from './order';
import {addPages, PAGES} from './pages';

/**
 * The id of the app, repeated in each binding and in the app itself, so that they belong together.
 */
const GARDEN = 'garden';

/**
 * `more` is spread last, so it can add a form or a description and would also replace any of the
 * fields above it. `createBinding('water', 'water', '/water', WATER)` thus gives a command with a
 * form, while the same path without `more` gives a plain button.
 */
const createBinding = (location: string, label: string, path: string, more: Partial<AppBindingRecord> = {}) => ({
    app_id: GARDEN,
    location,
    label,
    call: {path},
    ...more,
});

/**
 * The form offers defaults, but the handler does not rely on them: without a greenhouse it answers
 * for number 4. It compares `quietly` as text, so both `true` and "true" suppress the message.
 */
const WATER: Partial<AppBindingRecord> = {
    description: 'Water a greenhouse',
    hint: '[greenhouse]',
    form: {
        call: {path: '/water'},
        fields: [
            {name: 'greenhouse', type: 'text', label: 'greenhouse', position: 1, is_required: true, hint: '4'},
            {
                name: 'amount',
                type: 'static_select',
                label: 'amount',
                options: ['little', 'enough', 'plenty'].map(value => ({label: value, value})),
                value: {label: 'enough', value: 'enough'},
            },
            {name: 'quietly', type: 'bool', label: 'quietly', description: 'Do not answer'},
        ],
    },
};

/** A command for each type of answer that an app can give. */
const COMMANDS: AppBindingRecord[] = [
    createBinding('water', 'water', '/water', WATER),
    createBinding('order', 'order', '/order', {
        description: 'Order seeds, in a form of two steps',
        hint: '[crop] [grams]',
    }),
    createBinding('map', 'map', '/map', {description: 'Open the map of the garden', form: {fields: []}}),
    createBinding('menus', 'menus', '/menus', {description: 'Take the garden out of the menus, or bring it back'}),
    {
        app_id: GARDEN,
        location: 'trouble',
        label: 'trouble',
        description: 'What can go wrong with an app',
        bindings: [
            createBinding('locked', 'locked', '/locked', {description: 'An error', form: {fields: []}}),
            createBinding('slow', 'slow', '/slow', {description: 'An answer after three seconds', form: {fields: []}}),
            createBinding('odd', 'odd', '/odd', {description: 'An answer of an unknown kind', form: {fields: []}}),
            createBinding('garbled', 'garbled', '/garbled', {description: 'No JSON', form: {fields: []}}),
        ],
    },
];

/** The embedded card below a post of the app. */
export const GARDEN_CARD: AppBindingRecord = {
    app_id: GARDEN,
    location: 'thirsty',
    label: 'Greenhouse 4 is thirsty',
    description: 'Moisture fell **below 20 %** an hour ago.',
    bindings: [
        createBinding('water', 'Water it', '/water'),
        createBinding('order', 'Order seeds', '/order'),
        createBinding('map', 'Show it on the map', '/map'),
        {
            ...createBinding('later', 'Remind me', '/later'),
            bindings: [createBinding('hour', 'In an hour', '/later'), createBinding('tomorrow', 'Tomorrow', '/later')],
        },
    ],
};

/** Creates an app with commands, menu items, forms and pages. It also answers the buttons of `GARDEN_CARD`. */
export function createGardenApp(): App {
    /** The ids of users who have hidden the app's menu items. */
    const hiddenFor = new Set<string>();

    return {
        id: GARDEN,
        botName: 'helper',
        // Builds the list anew at each call, because it depends on who asks and where: the label
        // of the map names the channel, and the menus may be hidden.
        getBindings(_chat, {id}, channel) {
            // Wraps bindings in a group without a label of its own. The command below spreads such
            // a group and then sets the label, which has to come after the spread to take effect.
            const createLocation = (location: string, bindings: AppBindingRecord[]) => ({
                app_id: GARDEN,
                location,
                label: '',
                bindings,
            });
            const command = {
                ...createLocation('garden', COMMANDS),
                label: 'garden',
                description: 'The garden’s helper',
            };
            const menus = [
                createLocation('/post_menu', [
                    createBinding('note', 'Put it on the garden’s list', '/note'),
                    createBinding('order', 'Order seeds', '/order', {form: createOrderForm()}),
                ]),
                createLocation('/channel_header', [
                    createBinding('map', `Map for ${channel.display_name || 'this conversation'}`, '/map'),
                    createBinding('order', 'Order seeds', '/order'),
                    createBinding('locked', 'Open the gate', '/locked'),
                ]),
            ];
            // The command stays in the list even for users who have hidden the menus. Otherwise
            // they could no longer enter the command that brings the menus back.
            return [createLocation('/command', [command]), ...(hiddenFor.has(id) ? [] : menus)];
        },
        calls: {
            ...orderCalls,
            '/water/submit': ({request: {values = {}}}) =>
                String(values.quietly) === 'true'
                    ? {type: 'ok'}
                    : {type: 'ok', markdown: `Greenhouse ${values.greenhouse ?? 4} was watered. :sweat_drops:`},
            '/later/submit': () => ({type: 'ok', markdown: 'I shall remind you.'}),
            '/note/submit'({chat, user, request: {context}}) {
                // Just the first line of the post is quoted, since "> " marks a single line in
                // Markdown. A post of "Buy soil" and "Buy pots" on two lines gives "> Buy soil".
                const {message} = getReadablePost(chat, user, context.post_id ?? '');
                return {type: 'ok', markdown: `On the list:\n> ${message.split('\n')[0]}`};
            },
            '/map/submit': ({chat}) => ({
                type: 'navigate',
                navigate_to_url: `${chat.db.config.SiteURL}/plugins${PAGES}/map`,
            }),
            '/menus/form': () => ({type: 'form', form: {fields: []}}),
            '/menus/submit'({chat, user}) {
                // `delete` tells whether the id was in the set, so one call both checks and
                // removes it. A first call finds nothing and adds the user below; a second one
                // removes the user again.
                const wasHidden = hiddenFor.delete(user.id);
                if (!wasHidden) {
                    hiddenFor.add(user.id);
                }
                // Has to follow the change of `hiddenFor`, because `getBindings` reads that set.
                refreshBindings(chat, user);
                return {type: 'ok', markdown: `The garden ${wasHidden ? 'is back in' : 'left'} the menus.`};
            },
            '/locked/submit': () => ({type: 'error', error: 'The gate is locked, and Mats has the key.'}),
            // Waits without blocking, so the server can handle other requests during the three
            // seconds.
            async '/slow/submit'() {
                await sleep(3000);
                return {type: 'ok', markdown: 'Snails were never fast.'};
            },
            '/odd/submit': () => ({type: 'call', call: {path: '/elsewhere'}}),
            '/garbled/submit': () => '<h1>The garden is closed.</h1>',
        },
        addRoutes: addPages,
    };
}
