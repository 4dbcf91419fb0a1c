/*
 * The content of a new chat server: `sampleChat` is for trying the app, and `smallChat` in `small.ts` for tests. `company.ts`
 * creates the users and teams, `conversations/` has the messages, and `files/` draws the pictures.
 */

import {Preferences} from '@/model/settings/preferences';
import type {Chat} from '../chat/chat';
import type {UserRow} from '../chat/db';
import {createCategory, getCategories, updateCategories} from '../chat/rules/channels/categories';
import {getMember} from '../chat/rules/channels/channel_access';
import {setNotifyProps} from '../chat/rules/channels/notify_props';
import {viewChannel} from '../chat/rules/channels/reading';
import {addEmoji} from '../chat/rules/emojis';
import {findTeamByName} from '../chat/rules/teams';
import {readChannelThreads} from '../chat/rules/threads/threads';
import {setCustomStatus} from '../chat/rules/users/custom_status';
import {savePreferences} from '../chat/rules/users/preferences';
import {setPresence, setStatus} from '../chat/rules/users/statuses';
import {getUserByUsername, updateUser} from '../chat/rules/users/users';
import {addTeamIcon, createCompany} from './company';
import {createConversationEvents, type SampleContext, type SampleEvent} from './conversations';
import {createCrowd} from './crowd';
import {drawEmojis} from './files/emojis';
import {createFiles} from './files/files';
import {createGardenApp} from './garden/garden';
import {createChatWithHistory, DAY_MS, MINUTE_MS, type SampleOptions} from './history';
import {storeLinks} from './links';
import {createLongConversationEvents} from './long_conversations';
import {PEOPLE, SAMPLE_LOGINS} from './people';

const COMPANY_AGE_MS = 430 * DAY_MS;
/** Later posts are unread for all users who have not written in the channel since then. */
const LAST_VIEWED_MS = 65 * MINUTE_MS;

function viewAllChannels(chat: Chat): void {
    const {channels, channelMembers, users} = chat.db;
    for (const channel of channels.values()) {
        const members = [...(channelMembers.get(channel.id)?.keys() ?? [])];
        for (const user of members.flatMap((id): UserRow[] | UserRow => users.get(id) ?? [])) {
            viewChannel(chat, user, channel);
            readChannelThreads(chat, user.id, channel.id);
        }
    }
}

/** Sets the statuses. Most users are online, except for the suggested logins, whose status follows their connections. */
function setStatuses(chat: Chat): void {
    for (const {username, status, customStatus} of PEOPLE) {
        const user = getUserByUsername(chat, username);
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

/** Switches collapsed threads off for Oskar, so that both ways can be tried. */
function disableCollapsedThreads(chat: Chat): void {
    const [category, name] = [Preferences.CATEGORY_DISPLAY_SETTINGS, Preferences.COLLAPSED_REPLY_THREADS];
    savePreferences(chat, getUserByUsername(chat, 'oskar').id, [{category, name, value: 'off'}]);
}

/** Gives Maya a favourite channel, a custom category and a muted channel. */
function customizeSidebar(chat: Chat): void {
    const {id} = getUserByUsername(chat, 'maya');
    const team = findTeamByName(chat, 'product')?.id ?? '';
    const getChannelIds = (...names: string[]) =>
        [...chat.db.channels.values()].filter(channel => names.includes(channel.name)).map(channel => channel.id);

    createCategory(chat, id, team, {
        display_name: 'Launch',
        channel_ids: getChannelIds('sensor-v3', 'mobile-app', 'packaging'),
    });
    for (const category of getCategories(chat, id, team)) {
        if (category.type === 'favorites') {
            updateCategories(
                chat,
                id,
                team,
                new Map([[category, {...category, channel_ids: getChannelIds('design')}]]),
            );
        }
    }
    for (const channel of getChannelIds('it-help')) {
        setNotifyProps(chat, getMember(chat, channel, id), {mark_unread: 'mention'});
    }
}

const createDeactivationEvents = (chat: Chat): SampleEvent[] =>
    PEOPLE.flatMap(({username, deactivatedDaysAgo}) =>
        deactivatedDaysAgo === undefined
            ? []
            : {
                  ago: deactivatedDaysAgo * DAY_MS,
                  run: () => updateUser(chat, getUserByUsername(chat, username), {delete_at: chat.now()}),
              },
    );

/**
 * Creates the content for trying the app: a small company that makes plant sensors, with thirty people in three teams, their
 * conversations, and a large team of customers.
 */
export async function sampleChat(options: SampleOptions): Promise<Chat> {
    const [files, emojis] = await Promise.all([createFiles(), drawEmojis()]);
    return createChatWithHistory(options, (chat, goTo, present) => {
        chat.apps.push(createGardenApp());
        chat.db.config.CollapsedThreads = 'default_on';
        const context: SampleContext = {chat, files, pictures: new Map(), present};
        const createBasics = () => {
            createCompany(chat);
            disableCollapsedThreads(chat);
            addTeamIcon(chat, files);
            context.pictures = storeLinks(chat, getUserByUsername(chat, 'hana'), files.values(), options.localUrl);
            for (const [name, content] of emojis) {
                addEmoji(chat, getUserByUsername(chat, 'ines'), name, {content, type: 'image/png'});
            }
        };
        const events: SampleEvent[] = [
            {ago: COMPANY_AGE_MS, run: createBasics},
            {ago: 300 * DAY_MS, run: () => createCrowd(chat)},
            ...createConversationEvents(context),
            ...createLongConversationEvents(context),
            ...createDeactivationEvents(chat),
            {ago: LAST_VIEWED_MS, run: () => viewAllChannels(chat)},
            {ago: LAST_VIEWED_MS, run: () => customizeSidebar(chat)},
            {ago: MINUTE_MS, run: () => setStatuses(chat)},
        ];
        for (const {ago, run} of events.sort((a, b) => b.ago - a.ago)) {
            goTo(ago);
            run();
        }
    });
}
