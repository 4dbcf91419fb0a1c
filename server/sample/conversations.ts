/*
 * Turns the texts in `conversations/` into posts, reactions and members. `script.ts` describes their format. The result is a
 * list of events, which `sample.ts` runs in the order of their time.
 */

import {readdirSync, readFileSync} from 'node:fs';
import type {ChannelRecord} from '@/model/channels/types';
import {General} from '@/model/general';
import type {PostRecord} from '@/model/posts/types';
import {Preferences} from '@/model/settings/preferences';
import type {Chat} from '../chat/chat';
import type {TeamRow, UserRow} from '../chat/db';
import {joinChannel, leaveChannel} from '../chat/rules/channels/channel_members';
import {archiveChannel, createChannel} from '../chat/rules/channels/channels';
import {createDirectChannel, createGroupChannel} from '../chat/rules/channels/conversations';
import {addFile, type NewFile} from '../chat/rules/files';
import {createPost, deletePost, editPost, pinPost} from '../chat/rules/posts/posts';
import {addReaction} from '../chat/rules/posts/reactions';
import {findTeamByName} from '../chat/rules/teams';
import {savePreferences} from '../chat/rules/users/preferences';
import {getUserByUsername} from '../chat/rules/users/users';
import {CARDS} from './cards';
import {MINUTE_MS} from './history';
import {insertPictureUrls} from './links';
import {type Line, type Move, type Note, parseAgo, parseScript, type Script, splitWords} from './script';

/** The chat to fill, and the files that its posts can attach. */
export interface SampleContext {
    chat: Chat;
    files: ReadonlyMap<string, NewFile>;
    /** The public URLs of pictures by name. Empty until the company is created. */
    pictures: ReadonlyMap<string, string>;
    /** The time at which the sample ends. */
    present: number;
}

/** A step in the history of the sample. `sample.ts` runs all steps in the order of their time. */
export interface SampleEvent {
    /** Milliseconds before the present. */
    ago: number;
    run: () => unknown;
}

const FOLDER = new URL('conversations/', import.meta.url);

/** Returns the author of a post or reaction. Throws unless the user is a member of the channel or a bot. */
function getAuthor(chat: Chat, channelId: string, username: string): UserRow {
    const user = getUserByUsername(chat, username);
    if (!user.is_bot && !chat.db.channelMembers.get(channelId)?.has(user.id)) {
        throw new Error(`${username} is not in "${chat.db.channels.get(channelId)?.name}".`);
    }
    return user;
}

/** The effects of notes on the message above them. Notes with other names are reactions. */
const NOTE_EFFECTS: Record<string, (chat: Chat, post: PostRecord, words: string[]) => void> = {
    pinned: (chat, post) => pinPost(chat, post, true),
    deleted: (chat, post) => deletePost(chat, post),
    edited: (chat, post, added) => editPost(chat, post, `${post.message} ${added.join(' ')}`),
    saved(chat, post, names) {
        for (const name of names) {
            const category = Preferences.CATEGORY_FLAGGED_POST;
            savePreferences(chat, getUserByUsername(chat, name).id, [{category, name: post.id, value: 'true'}]);
        }
    },
};

/** The notes that `createPostFromLine` reads. */
const CONTENT_NOTES = ['file', 'card', 'call'];

function getFile(files: SampleContext['files'], name: string): NewFile {
    const file = files.get(name);
    if (!file) {
        throw new Error(`There is no file "${name}".`);
    }
    return file;
}

function createPostFromLine(
    context: SampleContext,
    channel: ChannelRecord,
    {username, text, notes}: Line,
    root?: PostRecord,
): PostRecord {
    const {chat, files, pictures} = context;
    const author = getAuthor(chat, channel.id, username);
    const getNoteWords = (name: string) => notes.find(([noted]) => noted === name)?.[1] ?? [];
    const [card = ''] = getNoteWords('card');
    const [minutes] = getNoteWords('call');
    const now = chat.now();
    return createPost(chat, author, {
        channel_id: channel.id,
        root_id: root?.id,
        message: insertPictureUrls(pictures, text),
        file_ids: getNoteWords('file').map(name => addFile(chat, author, channel, getFile(files, name)).id),
        props: {
            ...insertPictureUrls(pictures, CARDS[card] ?? {}),
            ...(minutes && {start_at: now, end_at: now + Number(minutes) * MINUTE_MS}),
        },
        type: minutes ? 'custom_calls' : '',
    });
}

function applyNote(chat: Chat, post: PostRecord, [name, words]: Note): void {
    if (Object.hasOwn(NOTE_EFFECTS, name)) {
        NOTE_EFFECTS[name]?.(chat, post, words);
        return;
    }
    for (const username of words) {
        addReaction(chat, getAuthor(chat, post.channel_id, username), post, name);
    }
}

/**
 * Creates the events for the messages of a channel. Reactions follow half a minute after their message. A reply belongs to
 * the last message above it that is no reply.
 */
function createMessageEvents(
    context: SampleContext,
    lines: readonly Line[],
    getChannel: () => ChannelRecord,
): SampleEvent[] {
    const {chat} = context;
    const posts = new Map<Line, PostRecord>();
    let root: Line | undefined;
    return lines.flatMap(line => {
        const thread = line.isReply ? root : undefined;
        root = line.isReply ? root : line;
        const reactions = line.notes.filter(([name]) => !CONTENT_NOTES.includes(name));
        return [
            {
                ago: line.ago,
                run: () =>
                    posts.set(line, createPostFromLine(context, getChannel(), line, thread && posts.get(thread))),
            },
            ...reactions.map(note => ({
                ago: Math.max(line.ago - MINUTE_MS / 2, 0),
                run() {
                    const post = posts.get(line);
                    if (post) {
                        applyNote(chat, post, note);
                    }
                },
            })),
        ];
    });
}

/** Changes of a channel's members. Each also posts a system message. */
const MOVE_EFFECTS: Record<Move['kind'], (chat: Chat, user: UserRow, channel: ChannelRecord, by?: UserRow) => void> = {
    joins: (chat, user, channel) => joinChannel(chat, user, channel),
    leaves: (chat, user, channel) => leaveChannel(chat, user, channel),
    adds: (chat, user, channel, by) => joinChannel(chat, user, channel, {by}),
    removes: (chat, user, channel, by) => leaveChannel(chat, user, channel, by),
};

function applyMove(chat: Chat, {kind, names, by}: Move, channel: ChannelRecord): void {
    for (const name of names) {
        MOVE_EFFECTS[kind](chat, getUserByUsername(chat, name), channel, by ? getUserByUsername(chat, by) : undefined);
    }
}

/**
 * Returns the events that post a channel's messages and change its members. If the script says when the channel began, the
 * first event creates it. Otherwise the team must have it already.
 */
export function createChannelEvents(
    context: SampleContext,
    teamName: string,
    name: string,
    {about, lines, moves}: Script,
): SampleEvent[] {
    const {chat, present} = context;
    const getTeam = (): TeamRow => {
        const team = findTeamByName(chat, teamName);
        if (!team) {
            throw new Error(`There is no team "${teamName}".`);
        }
        return team;
    };
    const getChannel = () => {
        const {id} = getTeam();
        const channel = [...chat.db.channels.values()].find(
            ({team_id, name: other}) => team_id === id && other === name,
        );
        if (!channel) {
            throw new Error(`There is no channel "${name}" in "${teamName}".`);
        }
        return channel;
    };

    const [createdAgo = '', founder = ''] = about.began?.split(' by ') ?? [];
    const create = () => {
        const {id: team_id} = getTeam();
        const creator = getUserByUsername(chat, founder);
        const channel = createChannel(chat, creator, {
            team_id,
            name,
            type: about.type === 'private' ? General.PRIVATE_CHANNEL : General.OPEN_CHANNEL,
            display_name: about.title ?? name,
            purpose: about.purpose ?? '',
            header: about.header ?? '',
        });
        channel.shared = about.shared === 'yes';
        const everyone = [...(chat.db.teamMembers.get(team_id)?.keys() ?? [])].flatMap(
            id => chat.db.users.get(id)?.username ?? [],
        );
        const members = about.members === 'everyone' ? everyone : splitWords(about.members);
        for (const member of members) {
            joinChannel(chat, getUserByUsername(chat, member), channel, {by: creator});
        }
    };
    const archive = () => archiveChannel(chat, getUserByUsername(chat, founder), getChannel());
    return [
        ...(createdAgo ? [{ago: parseAgo(createdAgo, present), run: create}] : []),
        ...moves.map(one => ({ago: one.ago, run: () => applyMove(chat, one, getChannel())})),
        ...createMessageEvents(context, lines, getChannel),
        ...(about.archived ? [{ago: parseAgo(about.archived, present), run: archive}] : []),
    ];
}

/** Creates the events for a direct or group channel, which all members have in their sidebar. */
function createDirectChannelEvents(
    context: SampleContext,
    usernames: readonly string[],
    {lines}: Script,
): SampleEvent[] {
    const {chat} = context;
    const getChannel = () => {
        const [first, ...others] = usernames.map(name => getUserByUsername(chat, name));
        const [other] = others;
        if (!first || !other) {
            throw new Error('A conversation takes two.');
        }
        return others.length > 1 ? createGroupChannel(chat, first, others) : createDirectChannel(chat, first, other);
    };
    const showInSidebar = () => {
        const {id, type} = getChannel();
        const users = usernames.map(name => getUserByUsername(chat, name));
        const opened = {category: Preferences.CATEGORY_CHANNEL_OPEN_TIME, name: id, value: String(chat.clock())};
        for (const user of users) {
            const shown =
                type === General.GM_CHANNEL
                    ? [{category: Preferences.CATEGORY_GROUP_CHANNEL_SHOW, name: id, value: 'true'}]
                    : users
                          .filter(other => other !== user)
                          .map(other => ({
                              category: Preferences.CATEGORY_DIRECT_CHANNEL_SHOW,
                              name: other.id,
                              value: 'true',
                          }));
            savePreferences(chat, user.id, [...shown, opened]);
        }
    };
    return [
        ...createMessageEvents(context, lines, getChannel),
        {ago: Math.min(...lines.map(line => line.ago)), run: showInSidebar},
    ];
}

/** Returns the events for all files in `conversations/`. Each file has the messages of one channel. */
export function createConversationEvents(context: SampleContext): SampleEvent[] {
    const files = readdirSync(FOLDER, {recursive: true, encoding: 'utf8'}).filter(file => file.endsWith('.txt'));
    return files.sort().flatMap(file => {
        const script = parseScript(readFileSync(new URL(file, FOLDER), 'utf8'), context.present);
        const [folder = '', name = ''] = file.replace('.txt', '').split(/[\\/]/);
        return folder === 'direct'
            ? createDirectChannelEvents(context, name.split('+'), script)
            : createChannelEvents(context, folder, name, script);
    });
}
