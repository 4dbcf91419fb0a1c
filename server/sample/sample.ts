import {Preferences} from '@/model/settings/preferences';
import type {Chat} from '../chat/chat';
import type {UserRow} from '../chat/db';
import {createCategory, getCategories, updateCategories} from '../chat/rules/channels/categories';
import {getMember} from '../chat/rules/channels/channel_access';
import {setNotifyProps} from '../chat/rules/channels/channel_members';
import {viewChannel} from '../chat/rules/channels/reading';
import {addEmoji} from '../chat/rules/emojis';
import {findTeam} from '../chat/rules/teams';
import {readThreadsOf} from '../chat/rules/threads/threads';
import {setCustomStatus} from '../chat/rules/users/custom_status';
import {savePreferences} from '../chat/rules/users/preferences';
import {setPresence, setStatus} from '../chat/rules/users/statuses';
import {updateUser, userNamed} from '../chat/rules/users/users';
import {foundCompany, hangSigns} from './company';
import {type Happening, readConversations, type Stage} from './conversations';
import {gatherCrowd} from './crowd';
import {drawEmojis} from './files/emojis';
import {makeFiles} from './files/files';
import {createGarden} from './garden/garden';
import {type Beginning, chatWithPast, DAY, MINUTE} from './history';
import {knowLinks} from './links';
import {longTalks} from './long_talks';
import {PEOPLE, SAMPLE_LOGINS} from './people';

const FOUNDED = 430 * DAY;
/** What was said since then is new to everyone who did not take part. */
const LAST_VISIT = 65 * MINUTE;

function readEverything(chat: Chat): void {
    const {channels, channelMembers, users} = chat.db;
    for (const channel of channels.values()) {
        const members = [...(channelMembers.get(channel.id)?.keys() ?? [])];
        for (const user of members.flatMap((id): UserRow[] | UserRow => users.get(id) ?? [])) {
            viewChannel(chat, user, channel);
            readThreadsOf(chat, user.id, channel.id);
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

/** Oskar wants to read replies among all other messages. */
function keepOldWays(chat: Chat): void {
    const [category, name] = [Preferences.CATEGORY_DISPLAY_SETTINGS, Preferences.COLLAPSED_REPLY_THREADS];
    savePreferences(chat, userNamed(chat, 'oskar').id, [{category, name, value: 'off'}]);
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
 * A small company that makes sensors for thirsty plants, in the weeks before a launch: thirty people in three teams,
 * what they talk about, and the growers around them.
 */
export async function sampleChat(beginning: Beginning): Promise<Chat> {
    const [files, emojis] = await Promise.all([makeFiles(), drawEmojis()]);
    return chatWithPast(beginning, (chat, goTo, present) => {
        chat.apps.push(createGarden());
        chat.db.config.CollapsedThreads = 'default_on';
        const stage: Stage = {chat, files, pictures: new Map(), present};
        const begin = () => {
            foundCompany(chat);
            keepOldWays(chat);
            hangSigns(chat, files);
            stage.pictures = knowLinks(chat, userNamed(chat, 'hana'), files.values());
            for (const [name, content] of emojis) {
                addEmoji(chat, userNamed(chat, 'ines'), name, {content, type: 'image/png'});
            }
        };
        const story: Happening[] = [
            {ago: FOUNDED, happen: begin},
            {ago: 300 * DAY, happen: () => gatherCrowd(chat)},
            ...readConversations(stage),
            ...longTalks(stage),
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
}
