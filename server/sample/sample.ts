import type {Chat} from '../chat/chat';
import type {UserRow} from '../chat/db';
import {createCategory, getCategories, updateCategories} from '../chat/rules/categories';
import {getMember} from '../chat/rules/channel_access';
import {setNotifyProps} from '../chat/rules/channel_members';
import {setCustomStatus} from '../chat/rules/custom_status';
import {addEmoji} from '../chat/rules/emojis';
import {viewChannel} from '../chat/rules/reading';
import {setPresence, setStatus} from '../chat/rules/statuses';
import {createTeam, findTeam, joinTeam} from '../chat/rules/teams';
import {createUser, setPicture, updateUser, userNamed} from '../chat/rules/users';
import {type Happening, readConversations} from './conversations';
import {drawEmojis} from './emojis';
import {type Beginning, chatWithPast, DAY, MINUTE} from './history';
import {knowLinks} from './links';
import {BOTS, PEOPLE, type Person, SAMPLE_LOGINS, SAMPLE_PASSWORD} from './people';
import {portrait} from './portrait';
import {wordsOf} from './script';

const FOUNDED = 430 * DAY;
/** What was said since then is new to everyone who did not take part. */
const LAST_VISIT = 65 * MINUTE;

const isStaff = ({roles, remote}: Person) => roles !== 'system_guest' && !remote;

const TEAMS = [
    {
        name: 'larkfield',
        display_name: 'Larkfield',
        description: 'Everybody who works here',
        founder: 'nadia',
        members: PEOPLE.filter(isStaff).map(({username}) => username),
    },
    {
        name: 'product',
        display_name: 'Product Lab',
        description: 'Where Sprig and its app are made',
        founder: 'ben',
        members: wordsOf(
            'maya ines leo grace tom.becker aiko sam felix ravi yara mats kofi ivan oskar priya emil mei lars',
        ),
    },
    {
        name: 'partners',
        display_name: 'Partners',
        description: 'Growers and shops that work with us',
        founder: 'lucia',
        allow_open_invite: false,
        members: wordsOf('maya kofi mats emil mei priya aiko nadia oskar piet sofia'),
    },
];

/** Words that mention several people at once. */
const GROUPS = {
    developers: 'ben leo grace ravi tom.becker aiko',
    support: 'priya zoe noah',
    growers: 'mats kofi piet',
};

function introduce(chat: Chat, {username, first, last, look, remote, ...person}: Person): void {
    const user = createUser(chat, {
        username,
        password: SAMPLE_PASSWORD,
        first_name: first,
        last_name: last,
        nickname: person.nickname ?? '',
        position: person.position,
        roles: person.roles ?? 'system_user',
        timezone: {
            useAutomaticTimezone: 'true',
            automaticTimezone: person.zone ?? 'Europe/Berlin',
            manualTimezone: '',
        },
    });
    setPicture(chat, user, portrait(look));
    if (remote) {
        user.remote_id = chat.newId();
        chat.db.remoteClusters.set(user.remote_id, {remote_id: user.remote_id, display_name: remote});
    }
}

function addBots(chat: Chat): void {
    for (const {username, name, about} of BOTS) {
        const {id} = createUser(chat, {
            username,
            password: '',
            first_name: name,
            is_bot: true,
            bot_description: about,
        });
        chat.db.bots.set(id, {user_id: id, username, display_name: name, description: about, delete_at: 0});
    }
}

function addGroups(chat: Chat): void {
    for (const [name, members] of Object.entries(GROUPS)) {
        const ids = wordsOf(members).map(username => userNamed(chat, username).id);
        const id = chat.newId();
        chat.db.groupMembers.set(id, new Set(ids));
        chat.db.groups.set(id, {
            id,
            name,
            display_name: name,
            member_count: ids.length,
            allow_reference: true,
            delete_at: 0,
            update_at: chat.now(),
        });
    }
}

function foundCompany(chat: Chat): void {
    for (const person of PEOPLE) {
        introduce(chat, person);
    }
    addBots(chat);
    addGroups(chat);
    for (const {founder, members, ...draft} of TEAMS) {
        const team = createTeam(chat, userNamed(chat, founder), draft);
        for (const member of members) {
            joinTeam(chat, userNamed(chat, member), team);
        }
    }
    for (const [name, content] of drawEmojis()) {
        addEmoji(chat, userNamed(chat, 'ines'), name, {content, type: 'image/png'});
    }
    knowLinks(chat, userNamed(chat, 'hana'));
}

function readEverything(chat: Chat): void {
    const {channels, channelMembers, users} = chat.db;
    for (const channel of channels.values()) {
        const members = [...(channelMembers.get(channel.id)?.keys() ?? [])];
        for (const user of members.flatMap((id): UserRow[] | UserRow => users.get(id) ?? [])) {
            viewChannel(chat, user, channel);
        }
    }
}

/** Whoever is no account to sign in with counts as present, so that the place looks alive. */
function takeSeats(chat: Chat): void {
    for (const {username, status, customStatus} of PEOPLE) {
        const user = userNamed(chat, username);
        if (status) {
            setStatus(chat, user.id, status);
        } else if (!SAMPLE_LOGINS.some(login => login.username === username)) {
            setPresence(chat, user.id, true);
        }
        if (customStatus) {
            const [emoji, text] = customStatus;
            setCustomStatus(chat, user, {emoji, text, duration: ''});
        }
    }
}

/** Maya has favourites, a category of her own and a channel that she does not want to hear of. */
function tidySidebar(chat: Chat): void {
    const {id} = userNamed(chat, 'maya');
    const team = findTeam(chat, 'product')?.id ?? '';
    const named = (...names: string[]) =>
        [...chat.db.channels.values()].filter(channel => names.includes(channel.name)).map(channel => channel.id);

    createCategory(chat, id, team, {
        display_name: 'Launch',
        channel_ids: named('sensor-v3', 'mobile-app', 'packaging'),
    });
    for (const category of getCategories(chat, id, team)) {
        if (category.type === 'favorites') {
            updateCategories(chat, id, team, new Map([[category, {...category, channel_ids: named('design')}]]));
        }
    }
    for (const channel of named('it-help')) {
        setNotifyProps(chat, getMember(chat, channel, id), {mark_unread: 'mention'});
    }
}

const departures = (chat: Chat): Happening[] =>
    PEOPLE.flatMap(({username, left}) =>
        left === undefined
            ? []
            : {ago: left * DAY, happen: () => updateUser(chat, userNamed(chat, username), {delete_at: chat.now()})},
    );

/**
 * A small company that makes sensors for thirsty plants, in the weeks before a launch: three teams, thirty people and
 * what they talk about.
 */
export const sampleChat = (beginning: Beginning): Chat =>
    chatWithPast(beginning, (chat, goTo, present) => {
        const story: Happening[] = [
            {ago: FOUNDED, happen: () => foundCompany(chat)},
            ...readConversations(chat, present),
            ...departures(chat),
            {ago: LAST_VISIT, happen: () => readEverything(chat)},
            {ago: LAST_VISIT, happen: () => tidySidebar(chat)},
            {ago: MINUTE, happen: () => takeSeats(chat)},
        ];
        for (const {ago, happen} of story.sort((a, b) => b.ago - a.ago)) {
            goTo(ago);
            happen();
        }
    });
