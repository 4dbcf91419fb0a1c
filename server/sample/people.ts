import type {Look} from './files/portrait';

export interface Person {
    username: string;
    first: string;
    last: string;
    position: string;
    look: Look;
    zone?: string;
    nickname?: string;
    roles?: string;
    /** What the status says in the end; "online" when left out. */
    status?: 'away' | 'dnd' | 'offline';
    /** An emoji and a few words. */
    customStatus?: [emoji: string, text: string];
    /** The organisation whose server the person really belongs to. */
    remote?: string;
    /** Days since the account was closed. */
    left?: number;
}

/** "brown bob chestnut, shirt on background, glasses" */
export const look = (
    skin: Look['skin'],
    hair: Look['hair'],
    color: Look['color'],
    shirt: string,
    background: string,
    ...extras: NonNullable<Look['extras']>
): Look => ({skin, hair, color, shirt, background, extras});

const SKY = 'dfe8f7';
const SAND = 'f7e6cf';
const MINT = 'd9efe4';
const ROSE = 'f3d9df';
const LILAC = 'e6def5';

export const PEOPLE: readonly Person[] = [
    {
        username: 'maya',
        first: 'Maya',
        last: 'Lindqvist',
        position: 'Product Lead',
        look: look('peach', 'bob', 'brown', '1c58d9', SAND, 'earrings'),
        customStatus: ['seedling', 'Launch week planning'],
    },
    {
        username: 'ben',
        first: 'Ben',
        last: 'Okafor',
        position: 'Engineering Lead',
        look: look('dark', 'buzz', 'black', 'f2b441', SKY, 'beard', 'glasses'),
    },
    {
        username: 'ines',
        first: 'Inês',
        last: 'Carvalho',
        position: 'Designer',
        look: look('olive', 'waves', 'black', 'b5462f', MINT),
        zone: 'Europe/Lisbon',
        customStatus: ['headphones', 'Drawing, answers take a while'],
    },
    {
        username: 'oskar',
        first: 'Oskar',
        last: 'Nowak',
        position: 'IT',
        roles: 'system_user system_admin',
        look: look('porcelain', 'bald', 'brown', '3f4350', MINT, 'glasses', 'moustache'),
        zone: 'Europe/Warsaw',
    },
    {
        username: 'nadia',
        first: 'Nadia',
        last: 'Haddad',
        position: 'Managing Director',
        look: look('tan', 'scarf', 'teal', '23405c', ROSE),
        status: 'dnd',
        customStatus: ['calendar', 'In meetings until four'],
    },
    {
        username: 'leo',
        first: 'Leo',
        last: 'Marchetti',
        position: 'Mobile Developer',
        look: look('olive', 'curly', 'brown', '3d7a2e', LILAC, 'beard'),
        zone: 'Europe/Rome',
    },
    {
        username: 'grace',
        first: 'Grace',
        last: 'Mwangi',
        position: 'Backend Developer',
        look: look('brown', 'bun', 'black', 'a3285a', SAND, 'earrings'),
        zone: 'Africa/Nairobi',
    },
    {
        username: 'tom.becker',
        first: 'Tom',
        last: 'Becker',
        position: 'Firmware Engineer',
        look: look('porcelain', 'side', 'ginger', '33557a', SKY, 'freckles'),
    },
    {
        username: 'aiko',
        first: 'Aiko',
        last: 'Tanaka',
        position: 'Data Scientist',
        look: look('peach', 'long', 'black', '7a3e9d', MINT, 'glasses'),
        zone: 'Asia/Tokyo',
        status: 'offline',
    },
    {
        username: 'priya',
        first: 'Priya',
        last: 'Raman',
        position: 'Head of Support',
        look: look('tan', 'ponytail', 'black', 'f26052', SKY, 'earrings'),
    },
    {
        username: 'sam',
        first: 'Sam',
        last: 'Whitlock',
        position: 'Quality',
        nickname: 'Sam the Breaker',
        look: look('porcelain', 'short', 'teal', '23201f', LILAC, 'glasses'),
        status: 'away',
    },
    {
        username: 'hana',
        first: 'Hana',
        last: 'Yılmaz',
        position: 'Marketing',
        look: look('peach', 'long', 'chestnut', '0d6e6e', ROSE),
        zone: 'Europe/Istanbul',
    },
    {
        username: 'jules',
        first: 'Jules',
        last: 'Moreau',
        position: 'Writer',
        look: look('peach', 'side', 'grey', 'b58b5a', SKY, 'moustache'),
        zone: 'Europe/Paris',
        status: 'away',
    },
    {
        username: 'felix',
        first: 'Felix',
        last: 'Brandt',
        position: 'Hardware',
        look: look('peach', 'short', 'blond', '8a5a00', MINT),
    },
    {
        username: 'ravi',
        first: 'Ravi',
        last: 'Iyer',
        position: 'Backend Developer',
        look: look('brown', 'side', 'black', '1c58d9', SAND, 'beard'),
        zone: 'Asia/Kolkata',
    },
    {
        username: 'lucia',
        first: 'Lucía',
        last: 'Romero',
        position: 'Sales',
        look: look('olive', 'waves', 'chestnut', 'd24b4e', SAND, 'earrings'),
        zone: 'Europe/Madrid',
    },
    {
        username: 'emil',
        first: 'Emil',
        last: 'Sørensen',
        position: 'Logistics',
        look: look('porcelain', 'buzz', 'blond', '57a041', SKY, 'beard'),
        zone: 'Europe/Copenhagen',
    },
    {
        username: 'chloe',
        first: 'Chloé',
        last: 'Dubois',
        position: 'People',
        look: look('porcelain', 'bun', 'ginger', 'a3285a', MINT, 'freckles'),
        customStatus: ['palm_tree', 'Back on Monday'],
        status: 'offline',
    },
    {
        username: 'david',
        first: 'David',
        last: 'Kim',
        position: 'Finance',
        look: look('peach', 'short', 'black', '23405c', LILAC, 'glasses'),
    },
    {
        username: 'yara',
        first: 'Yara',
        last: 'Costa',
        position: 'User Research',
        look: look('brown', 'curly', 'chestnut', 'f2b441', ROSE),
        zone: 'America/Sao_Paulo',
    },
    {
        username: 'mats',
        first: 'Mats',
        last: 'Holm',
        position: 'Agronomist',
        look: look('porcelain', 'curly', 'white', '3d7a2e', SAND, 'beard'),
        zone: 'Europe/Stockholm',
    },
    {
        username: 'zoe',
        first: 'Zoe',
        last: 'Papadakis',
        position: 'Support',
        look: look('olive', 'bob', 'black', '7a3e9d', SKY, 'earrings'),
        zone: 'Europe/Athens',
    },
    {
        username: 'noah',
        first: 'Noah',
        last: 'Fischer',
        position: 'Support',
        look: look('porcelain', 'side', 'brown', 'b5462f', MINT, 'glasses'),
        status: 'away',
    },
    {
        username: 'alma',
        first: 'Alma',
        last: 'Vega',
        position: 'Office',
        look: look('tan', 'ponytail', 'brown', '0d6e6e', SAND),
    },
    {
        username: 'ivan',
        first: 'Ivan',
        last: 'Petrov',
        position: 'Security',
        look: look('porcelain', 'bald', 'grey', '1b1d22', LILAC, 'beard'),
        status: 'dnd',
    },
    {
        username: 'mei',
        first: 'Mei',
        last: 'Chen',
        position: 'Supply Chain',
        look: look('peach', 'bob', 'black', 'd24b4e', MINT, 'glasses'),
        zone: 'Asia/Shanghai',
        status: 'offline',
    },
    {
        username: 'kofi',
        first: 'Kofi',
        last: 'Mensah',
        position: 'Field Trials',
        look: look('dark', 'short', 'black', '57a041', SAND),
        zone: 'Africa/Accra',
        customStatus: ['tractor', 'In greenhouse 4'],
    },
    {
        username: 'piet',
        first: 'Piet',
        last: 'van Dijk',
        position: 'Grower at Greenport',
        roles: 'system_guest',
        look: look('peach', 'buzz', 'grey', 'c4622d', SKY, 'moustache'),
        zone: 'Europe/Amsterdam',
    },
    {
        username: 'sofia',
        first: 'Sofia',
        last: 'Lund',
        position: 'Greenport Operations',
        remote: 'Greenport',
        look: look('porcelain', 'ponytail', 'blond', '33557a', ROSE),
        zone: 'Europe/Amsterdam',
    },
    {
        username: 'lars',
        first: 'Lars',
        last: 'Eriksson',
        position: 'Firmware Engineer',
        left: 20,
        look: look('porcelain', 'short', 'grey', '3f4350', SAND, 'beard'),
        status: 'offline',
    },
];

/** Programs that write messages. */
export const BOTS = [
    {username: 'buildbot', name: 'Buildbot', about: 'Tells how builds went'},
    {username: 'sprout', name: 'Sprout', about: 'Watches the sensors of the office plants'},
    {username: 'helper', name: 'Garden Helper', about: 'Waters, orders and reminds, when it is asked to'},
] as const;

export const SAMPLE_PASSWORD = 'larkfield';

/** Whom to try the server as. */
export const SAMPLE_LOGINS = [
    {username: 'maya', about: 'leads the product, with unread messages in all her teams'},
    {username: 'oskar', about: 'administers the server'},
    {username: 'piet', about: 'is a guest from a partner'},
];
