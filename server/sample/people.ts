/*
 * Holds the cast of the sample server as plain data: people with their portraits and states, bots,
 * and the accounts suggested for signing in. `createLook` builds the portraits while the module
 * loads. In `sample.ts`, `setStatuses` walks through `PEOPLE` to set statuses, and
 * `createDeactivationEvents` turns `deactivatedDaysAgo` into events in the past. Both find the
 * account by `username`, so the company has to be created before those events run.
 */
import type {Look} from './files/portrait';

/**
 * An entry with `deactivatedDaysAgo` also needs a `status`. `setStatuses` runs after the
 * deactivation and sets everyone without a status as present, apart from the suggested logins;
 * lars is therefore marked offline. The number of days is compared with undefined, so 0 would
 * still deactivate the account, at the present moment.
 */
export interface Person {
    /**
     * Ties an entry to its account, so it must be unique. Other sample files repeat it as plain
     * text: `customizeSidebar` looks up maya, `createBasics` looks up hana and ines, and the long
     * conversations name their authors this way. A rename has to reach all of these places.
     */
    username: string;
    /**
     * Names keep their accents and the username drops them, as with Inês and ines.
     */
    first: string;
    last: string;
    position: string;
    /**
     * `createLook` takes the parts by position and gathers the rest in `extras`. For maya, this
     * gives the skin peach, the hair bob in brown, the shirt 1c58d9, the background f7e6cf and the
     * extras earrings. Without further arguments, as for alma, `extras` is an empty array and not
     * undefined. A bald head still needs a hair colour, or the later arguments would shift.
     */
    look: Look;
    /**
     * An IANA time zone name. Some people have none, ben among them, so readers have to handle
     * undefined.
     */
    zone?: string;
    nickname?: string;
    /**
     * Role names separated by spaces, as the full set and not as an addition: oskar lists
     * system_user next to system_admin, while piet has system_guest alone. People without this
     * field, such as maya, are expected to end up as system_user, which `sample.test.ts` checks.
     */
    roles?: string;
    /** By default, users are online, but those in `SAMPLE_LOGINS` only while they are connected. */
    status?: 'away' | 'dnd' | 'offline';
    /**
     * The emoji is given by name, without colons, and must come first because `setStatuses`
     * unpacks the pair by position. It is independent of `status`: nadia gets both, kofi only this
     * one.
     */
    customStatus?: [emoji: string, text: string];
    /** The organisation of a user who belongs to another server, and takes part in shared channels. */
    remote?: string;
    /** Days since the account was deactivated. */
    deactivatedDaysAgo?: number;
}

/** Creates the parts of a portrait. The colour after the hair style is that of the hair. */
export const createLook = (
    skin: Look['skin'],
    hair: Look['hair'],
    color: Look['color'],
    shirt: string,
    background: string,
    ...extras: NonNullable<Look['extras']>
): Look => ({skin, hair, color, shirt, background, extras});

/**
 * Background colours as red, green and blue in six hexadecimal digits without a number sign, so
 * dfe8f7 means 223, 232 and 247. `PEOPLE` reads these constants and calls `createLook` while the
 * module loads, so they must stay above it, or loading fails with a ReferenceError.
 */
const SKY = 'dfe8f7';
const SAND = 'f7e6cf';
const MINT = 'd9efe4';
const ROSE = 'f3d9df';
const LILAC = 'e6def5';

/**
 * `readonly` protects the list only at compile time. The same objects serve each sample chat
 * created in a process, so a change at run time would carry over to the next chat.
 */
export const PEOPLE: readonly Person[] = [
    {
        username: 'maya',
        first: 'Maya',
        last: 'Lindqvist',
        position: 'Product Lead',
        look: createLook('peach', 'bob', 'brown', '1c58d9', SAND, 'earrings'),
        customStatus: ['seedling', 'Launch week planning'],
    },
    {
        username: 'ben',
        first: 'Ben',
        last: 'Okafor',
        position: 'Engineering Lead',
        look: createLook('dark', 'buzz', 'black', 'f2b441', SKY, 'beard', 'glasses'),
    },
    {
        username: 'ines',
        first: 'Inês',
        last: 'Carvalho',
        position: 'Designer',
        look: createLook('olive', 'waves', 'black', 'b5462f', MINT),
        zone: 'Europe/Lisbon',
        customStatus: ['headphones', 'Drawing, answers take a while'],
    },
    {
        username: 'oskar',
        first: 'Oskar',
        last: 'Nowak',
        position: 'IT',
        roles: 'system_user system_admin',
        look: createLook('porcelain', 'bald', 'brown', '3f4350', MINT, 'glasses', 'moustache'),
        zone: 'Europe/Warsaw',
    },
    {
        username: 'nadia',
        first: 'Nadia',
        last: 'Haddad',
        position: 'Managing Director',
        look: createLook('tan', 'scarf', 'teal', '23405c', ROSE),
        status: 'dnd',
        customStatus: ['calendar', 'In meetings until four'],
    },
    {
        username: 'leo',
        first: 'Leo',
        last: 'Marchetti',
        position: 'Mobile Developer',
        look: createLook('olive', 'curly', 'brown', '3d7a2e', LILAC, 'beard'),
        zone: 'Europe/Rome',
    },
    {
        username: 'grace',
        first: 'Grace',
        last: 'Mwangi',
        position: 'Backend Developer',
        look: createLook('brown', 'bun', 'black', 'a3285a', SAND, 'earrings'),
        zone: 'Africa/Nairobi',
    },
    {
        username: 'tom.becker',
        first: 'Tom',
        last: 'Becker',
        position: 'Firmware Engineer',
        look: createLook('porcelain', 'side', 'ginger', '33557a', SKY, 'freckles'),
    },
    {
        username: 'aiko',
        first: 'Aiko',
        last: 'Tanaka',
        position: 'Data Scientist',
        look: createLook('peach', 'long', 'black', '7a3e9d', MINT, 'glasses'),
        zone: 'Asia/Tokyo',
        status: 'offline',
    },
    {
        username: 'priya',
        first: 'Priya',
        last: 'Raman',
        position: 'Head of Support',
        look: createLook('tan', 'ponytail', 'black', 'f26052', SKY, 'earrings'),
    },
    {
        username: 'sam',
        first: 'Sam',
        last: 'Whitlock',
        position: 'Quality',
        nickname: 'Sam the Breaker',
        look: createLook('porcelain', 'short', 'teal', '23201f', LILAC, 'glasses'),
        status: 'away',
    },
    {
        username: 'hana',
        first: 'Hana',
        last: 'Yılmaz',
        position: 'Marketing',
        look: createLook('peach', 'long', 'chestnut', '0d6e6e', ROSE),
        zone: 'Europe/Istanbul',
    },
    {
        username: 'jules',
        first: 'Jules',
        last: 'Moreau',
        position: 'Writer',
        look: createLook('peach', 'side', 'grey', 'b58b5a', SKY, 'moustache'),
        zone: 'Europe/Paris',
        status: 'away',
    },
    {
        username: 'felix',
        first: 'Felix',
        last: 'Brandt',
        position: 'Hardware',
        look: createLook('peach', 'short', 'blond', '8a5a00', MINT),
    },
    {
        username: 'ravi',
        first: 'Ravi',
        last: 'Iyer',
        position: 'Backend Developer',
        look: createLook('brown', 'side', 'black', '1c58d9', SAND, 'beard'),
        zone: 'Asia/Kolkata',
    },
    {
        username: 'lucia',
        first: 'Lucía',
        last: 'Romero',
        position: 'Sales',
        look: createLook('olive', 'waves', 'chestnut', 'd24b4e', SAND, 'earrings'),
        zone: 'Europe/Madrid',
    },
    {
        username: 'emil',
        first: 'Emil',
        last: 'Sørensen',
        position: 'Logistics',
        look: createLook('porcelain', 'buzz', 'blond', '57a041', SKY, 'beard'),
        zone: 'Europe/Copenhagen',
    },
    {
        username: 'chloe',
        first: 'Chloé',
        last: 'Dubois',
        position: 'People',
        look: createLook('porcelain', 'bun', 'ginger', 'a3285a', MINT, 'freckles'),
        customStatus: ['palm_tree', 'Back on Monday'],
        status: 'offline',
    },
    {
        username: 'david',
        first: 'David',
        last: 'Kim',
        position: 'Finance',
        look: createLook('peach', 'short', 'black', '23405c', LILAC, 'glasses'),
    },
    {
        username: 'yara',
        first: 'Yara',
        last: 'Costa',
        position: 'User Research',
        look: createLook('brown', 'curly', 'chestnut', 'f2b441', ROSE),
        zone: 'America/Sao_Paulo',
    },
    {
        username: 'mats',
        first: 'Mats',
        last: 'Holm',
        position: 'Agronomist',
        look: createLook('porcelain', 'curly', 'white', '3d7a2e', SAND, 'beard'),
        zone: 'Europe/Stockholm',
    },
    {
        username: 'zoe',
        first: 'Zoe',
        last: 'Papadakis',
        position: 'Support',
        look: createLook('olive', 'bob', 'black', '7a3e9d', SKY, 'earrings'),
        zone: 'Europe/Athens',
    },
    {
        username: 'noah',
        first: 'Noah',
        last: 'Fischer',
        position: 'Support',
        look: createLook('porcelain', 'side', 'brown', 'b5462f', MINT, 'glasses'),
        status: 'away',
    },
    {
        username: 'alma',
        first: 'Alma',
        last: 'Vega',
        position: 'Office',
        look: createLook('tan', 'ponytail', 'brown', '0d6e6e', SAND),
    },
    {
        username: 'ivan',
        first: 'Ivan',
        last: 'Petrov',
        position: 'Security',
        look: createLook('porcelain', 'bald', 'grey', '1b1d22', LILAC, 'beard'),
        status: 'dnd',
    },
    {
        username: 'mei',
        first: 'Mei',
        last: 'Chen',
        position: 'Supply Chain',
        look: createLook('peach', 'bob', 'black', 'd24b4e', MINT, 'glasses'),
        zone: 'Asia/Shanghai',
        status: 'offline',
    },
    {
        username: 'kofi',
        first: 'Kofi',
        last: 'Mensah',
        position: 'Field Trials',
        look: createLook('dark', 'short', 'black', '57a041', SAND),
        zone: 'Africa/Accra',
        customStatus: ['tractor', 'In greenhouse 4'],
    },
    {
        username: 'piet',
        first: 'Piet',
        last: 'van Dijk',
        position: 'Grower at Greenport',
        roles: 'system_guest',
        look: createLook('peach', 'buzz', 'grey', 'c4622d', SKY, 'moustache'),
        zone: 'Europe/Amsterdam',
    },
    {
        username: 'sofia',
        first: 'Sofia',
        last: 'Lund',
        position: 'Greenport Operations',
        remote: 'Greenport',
        look: createLook('porcelain', 'ponytail', 'blond', '33557a', ROSE),
        zone: 'Europe/Amsterdam',
    },
    {
        username: 'lars',
        first: 'Lars',
        last: 'Eriksson',
        position: 'Firmware Engineer',
        deactivatedDaysAgo: 20,
        look: createLook('porcelain', 'short', 'grey', '3f4350', SAND, 'beard'),
        status: 'offline',
    },
];

/**
 * Bots are kept apart from `PEOPLE`, so `setStatuses` does not touch them. `as const` keeps the
 * usernames as literal types, which lets the compiler catch a misspelt one in a comparison.
 */
export const BOTS = [
    {username: 'buildbot', name: 'Buildbot', about: 'Tells how builds went'},
    {username: 'sprout', name: 'Sprout', about: 'Watches the sensors of the office plants'},
    {username: 'helper', name: 'Garden Helper', about: 'Waters, orders and reminds, when it is asked to'},
] as const;

/**
 * `Person` has no password field, so a different password for one person would need a change to
 * the type as well.
 */
export const SAMPLE_PASSWORD = 'larkfield';

/** The users that `npm start` suggests for signing in. */
export const SAMPLE_LOGINS = [
    {username: 'maya', about: 'leads the product, with unread messages in all her teams'},
    {username: 'oskar', about: 'administers the server'},
    {username: 'piet', about: 'is a guest from a partner'},
];
