/*
 * Fills an empty chat with a made-up company and its accounts. `createCompany` works in a fixed
 * order: people first, then bots, groups and teams, because groups and teams name their members by
 * username and look them up in the chat. Each step writes to the same `chat`, partly through the
 * rule functions and partly straight into `chat.db`. `addTeamIcon` is a separate step, which finds
 * its team by name and so needs `createCompany` to have run.
 */
import type {Chat} from '../chat/chat';
import {createTeam, findTeamByName, joinTeam, setTeamIcon} from '../chat/rules/teams';
import {createUser, getUserByUsername, setPicture} from '../chat/rules/users/users';
import type {SampleContext} from './conversations';
import {drawPortrait} from './files/portrait';
import {BOTS, PEOPLE, type Person, SAMPLE_PASSWORD} from './people';
import {splitWords} from './script';

/**
 * A person without `roles` counts as staff, since only the exact role `system_guest` and a
 * `remote` value rule somebody out.
 */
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
        members: splitWords(
            'maya ines leo grace tom.becker aiko sam felix ravi yara mats kofi ivan oskar priya emil mei lars',
        ),
    },
    {
        name: 'partners',
        display_name: 'Partners',
        description: 'Growers and shops that work with us',
        founder: 'lucia',
        allow_open_invite: false,
        members: splitWords('maya kofi mats emil mei priya aiko nadia oskar piet sofia'),
    },
];

/** The user groups, which can be mentioned like a user. */
const GROUPS = {
    developers: 'ben leo grace ravi tom.becker aiko',
    support: 'priya zoe noah',
    growers: 'mats kofi piet',
};

/**
 * `remote` is taken out of `person` here and handled after the user exists, because it needs a row
 * of its own in `remoteClusters`.
 */
function createPerson(chat: Chat, {username, first, last, look, remote, ...person}: Person): void {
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
    setPicture(chat, user, drawPortrait(look));
    if (remote) {
        // Each remote person gets a new cluster id, so two people with the same `remote` name
        // still end up with two clusters.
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
        // The bot's row uses the id of its user as key, which ties the two records together.
        chat.db.bots.set(id, {user_id: id, username, display_name: name, description: about, delete_at: 0});
    }
}

function addGroups(chat: Chat): void {
    for (const [name, members] of Object.entries(GROUPS)) {
        // List each name once per group: the members are stored as a set, but `member_count` is
        // the length of this array. For `support` both give 3.
        const ids = splitWords(members).map(username => getUserByUsername(chat, username).id);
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

/** Creates the users, bots, groups and teams of the company. */
export function createCompany(chat: Chat): void {
    for (const person of PEOPLE) {
        createPerson(chat, person);
    }
    addBots(chat);
    addGroups(chat);
    // What is left in `draft` goes to `createTeam` as it is, so a new field in `TEAMS` reaches it
    // without a change here. Only `partners` sets `allow_open_invite`.
    for (const {founder, members, ...draft} of TEAMS) {
        const team = createTeam(chat, getUserByUsername(chat, founder), draft);
        for (const member of members) {
            joinTeam(chat, getUserByUsername(chat, member), team);
        }
    }
}

/** Gives one team an icon. */
export function addTeamIcon(chat: Chat, files: SampleContext['files']): void {
    const team = findTeamByName(chat, 'larkfield');
    const icon = files.get('sprig-3.png');
    if (team && icon) {
        setTeamIcon(chat, team, {content: icon.content, type: 'image/png'});
    }
}
