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
import {findTeam} from '../chat/rules/teams';
import {savePreferences} from '../chat/rules/users/preferences';
import {userNamed} from '../chat/rules/users/users';
import {CARDS} from './cards';
import {MINUTE} from './history';
import {withPictures} from './links';
import {type Line, type Move, type Note, readAgo, readScript, type Script, wordsOf} from './script';

/** Where the story is played, and what can be brought along. */
export interface Stage {
    chat: Chat;
    files: ReadonlyMap<string, NewFile>;
    /** Pictures that lie open to everyone, by name, once the company was founded. */
    pictures: ReadonlyMap<string, string>;
    present: number;
}

export interface Happening {
    /** Milliseconds before the present. */
    ago: number;
    happen: () => unknown;
}

const FOLDER = new URL('conversations/', import.meta.url);

/** Only who is in a channel can speak or react there; programs may speak everywhere. */
function participant(chat: Chat, channelId: string, username: string): UserRow {
    const user = userNamed(chat, username);
    if (!user.is_bot && !chat.db.channelMembers.get(channelId)?.has(user.id)) {
        throw new Error(`${username} is not in "${chat.db.channels.get(channelId)?.name}".`);
    }
    return user;
}

/** How a note below a message is carried out; every other name is that of an emoji. */
const NOTES: Record<string, (chat: Chat, post: PostRecord, words: string[]) => void> = {
    pinned: (chat, post) => pinPost(chat, post, true),
    deleted: (chat, post) => deletePost(chat, post),
    edited: (chat, post, added) => editPost(chat, post, `${post.message} ${added.join(' ')}`),
    saved(chat, post, names) {
        for (const name of names) {
            const category = Preferences.CATEGORY_FLAGGED_POST;
            savePreferences(chat, userNamed(chat, name).id, [{category, name: post.id, value: 'true'}]);
        }
    },
};

/** Notes that are part of the message itself. */
const PARTS = ['file', 'card', 'call'];

function fileNamed(files: Stage['files'], name: string): NewFile {
    const file = files.get(name);
    if (!file) {
        throw new Error(`There is no file "${name}".`);
    }
    return file;
}

function say(stage: Stage, channel: ChannelRecord, {who, text, notes}: Line, root?: PostRecord): PostRecord {
    const {chat, files, pictures} = stage;
    const author = participant(chat, channel.id, who);
    const wordsOfNote = (name: string) => notes.find(([noted]) => noted === name)?.[1] ?? [];
    const [card = ''] = wordsOfNote('card');
    const [minutes] = wordsOfNote('call');
    const now = chat.now();
    return createPost(chat, author, {
        channel_id: channel.id,
        root_id: root?.id,
        message: withPictures(pictures, text),
        file_ids: wordsOfNote('file').map(name => addFile(chat, author, channel, fileNamed(files, name)).id),
        props: {
            ...withPictures(pictures, CARDS[card] ?? {}),
            ...(minutes && {start_at: now, end_at: now + Number(minutes) * MINUTE}),
        },
        type: minutes ? 'custom_calls' : '',
    });
}

function carryOut(chat: Chat, post: PostRecord, [name, words]: Note): void {
    if (Object.hasOwn(NOTES, name)) {
        NOTES[name]?.(chat, post, words);
        return;
    }
    for (const username of words) {
        addReaction(chat, participant(chat, post.channel_id, username), post, name);
    }
}

/**
 * Everything that is said in a channel. Reactions come half a minute after their message. A reply belongs to the message
 * that it is written below, however much later it came.
 */
function talk(stage: Stage, lines: readonly Line[], getChannel: () => ChannelRecord): Happening[] {
    const {chat} = stage;
    const said = new Map<Line, PostRecord>();
    let root: Line | undefined;
    return lines.flatMap(line => {
        const thread = line.isReply ? root : undefined;
        root = line.isReply ? root : line;
        const reactions = line.notes.filter(([name]) => !PARTS.includes(name));
        return [
            {
                ago: line.ago,
                happen: () => said.set(line, say(stage, getChannel(), line, thread && said.get(thread))),
            },
            ...reactions.map(note => ({
                ago: Math.max(line.ago - MINUTE / 2, 0),
                happen() {
                    const post = said.get(line);
                    if (post) {
                        carryOut(chat, post, note);
                    }
                },
            })),
        ];
    });
}

/** Who comes and goes, each in the way that leaves its notice in the channel. */
const MOVES: Record<Move['kind'], (chat: Chat, user: UserRow, channel: ChannelRecord, by?: UserRow) => void> = {
    joins: (chat, user, channel) => joinChannel(chat, user, channel),
    leaves: (chat, user, channel) => leaveChannel(chat, user, channel),
    adds: (chat, user, channel, by) => joinChannel(chat, user, channel, {by}),
    removes: (chat, user, channel, by) => leaveChannel(chat, user, channel, by),
};

function move(chat: Chat, {kind, names, by}: Move, channel: ChannelRecord): void {
    for (const name of names) {
        MOVES[kind](chat, userNamed(chat, name), channel, by ? userNamed(chat, by) : undefined);
    }
}

/** What happens in one channel of a team. */
export function teamChannel(stage: Stage, teamName: string, name: string, {about, lines, moves}: Script): Happening[] {
    const {chat, present} = stage;
    const getTeam = (): TeamRow => {
        const team = findTeam(chat, teamName);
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

    const [began = '', founder = ''] = about.began?.split(' by ') ?? [];
    const begin = () => {
        const {id: team_id} = getTeam();
        const creator = userNamed(chat, founder);
        const channel = createChannel(chat, creator, {
            team_id,
            name,
            type: about.type === 'private' ? General.PRIVATE_CHANNEL : General.OPEN_CHANNEL,
            display_name: about.title ?? name,
            purpose: about.purpose,
            header: about.header,
        });
        channel.shared = about.shared === 'yes';
        const everyone = [...(chat.db.teamMembers.get(team_id)?.keys() ?? [])].flatMap(
            id => chat.db.users.get(id)?.username ?? [],
        );
        const members = about.members === 'everyone' ? everyone : wordsOf(about.members);
        for (const member of members) {
            joinChannel(chat, userNamed(chat, member), channel, {by: creator});
        }
    };
    const archive = () => archiveChannel(chat, userNamed(chat, founder), getChannel());
    return [
        ...(began ? [{ago: readAgo(began, present), happen: begin}] : []),
        ...moves.map(one => ({ago: one.ago, happen: () => move(chat, one, getChannel())})),
        ...talk(stage, lines, getChannel),
        ...(about.archived ? [{ago: readAgo(about.archived, present), happen: archive}] : []),
    ];
}

/** A conversation shows in the sidebars of those who take part. */
function conversation(stage: Stage, usernames: readonly string[], {lines}: Script): Happening[] {
    const {chat} = stage;
    const getChannel = () => {
        const [first, ...others] = usernames.map(name => userNamed(chat, name));
        const [other] = others;
        if (!first || !other) {
            throw new Error('A conversation takes two.');
        }
        return others.length > 1 ? createGroupChannel(chat, first, others) : createDirectChannel(chat, first, other);
    };
    const show = () => {
        const {id, type} = getChannel();
        const users = usernames.map(name => userNamed(chat, name));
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
    return [...talk(stage, lines, getChannel), {ago: Math.min(...lines.map(line => line.ago)), happen: show}];
}

/** What happens in the conversations that are written down beside this file, one for each channel. */
export function readConversations(stage: Stage): Happening[] {
    const files = readdirSync(FOLDER, {recursive: true, encoding: 'utf8'}).filter(file => file.endsWith('.txt'));
    return files.sort().flatMap(file => {
        const script = readScript(readFileSync(new URL(file, FOLDER), 'utf8'), stage.present);
        const [folder = '', name = ''] = file.replace('.txt', '').split(/[\\/]/);
        return folder === 'direct'
            ? conversation(stage, name.split('+'), script)
            : teamChannel(stage, folder, name, script);
    });
}
