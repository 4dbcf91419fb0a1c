/*
 * Runs the server's built-in slash commands, and lists and suggests them for the client.
 * `parseCommand` splits a line into a trigger and a text; the trigger picks an entry of the table
 * `COMMANDS`, whose `run` gets the text together with the place of the call. Entries that differ
 * only in a few values come from small factory functions, the others are written out in the table.
 * `executeCommand` checks only that the command exists, so rules about who may do what belong in
 * an entry or in the functions it calls.
 */
import type {ChannelRecord} from '@/model/channels/types';
import {General} from '@/model/general';
import type {CommandRecord, CommandSuggestion} from '@/model/integrations';
import {Posts} from '@/model/posts/constants';
import type {Chat} from '../chat';
import type {TeamRow, UserRow} from '../db';
import {ApiError} from '../errors';
import {assertCanManage, canRead} from '../rules/channels/channel_access';
import {joinChannel, leaveChannel} from '../rules/channels/channel_members';
import {updateChannel} from '../rules/channels/channels';
import {createDirectChannel} from '../rules/channels/conversations';
import {assertPermission} from '../rules/permissions';
import {sendEphemeralPost} from '../rules/posts/ephemeral_post';
import {createPost} from '../rules/posts/posts';
import {canSeeUser} from '../rules/users/find_users';
import {setStatus} from '../rules/users/statuses';
import {findUser} from '../rules/users/users';
import {openDialog} from './dialogs/dialogs';

/** A slash command that a user has sent, and the place where it was typed. */
export interface CommandCall {
    chat: Chat;
    user: UserRow;
    team: TeamRow;
    channel: ChannelRecord;
    /**
     * Commands that answer in place, such as `/me` and `/sensors`, pass this on as `root_id`.
     * `/msg` leaves it out, because its message goes to another channel.
     */
    rootId: string;
    /** The text after the command's name. */
    text: string;
}

/** The client opens the URL `goto_location`, or waits for the dialog with the `trigger_id`. */
export interface CommandAnswer {
    goto_location?: string;
    trigger_id?: string;
}

/**
 * An entry of `COMMANDS`. Its `run` reports a wrong argument by throwing, and returns undefined if
 * the client has nothing more to do.
 */
interface Command {
    description: string;
    hint?: string;
    run: (call: CommandCall) => CommandAnswer | undefined;
    /** Returns the values that are suggested for the text. */
    choices?: (call: Pick<CommandCall, 'chat' | 'user' | 'team'>) => Array<[value: string, description: string]>;
}

/**
 * For arguments that the user can correct, hence the status 400. An unknown command gets a 404 in
 * `executeCommand` instead.
 */
const createCommandError = (message: string) =>
    new ApiError(400, 'api.command.execute_command.failed.app_error', message);

/**
 * Ignores the text after the command, so "/away now" does the same as "/away".
 */
const statusCommand = (status: string, description: string): Command => ({
    description,
    run({chat, user}) {
        setStatus(chat, user.id, status);
        return undefined;
    },
});

/**
 * Posts what `message` makes of the typed text: "/me waters beans" becomes "*waters beans*". For
 * `/shrug`, the doubled backslashes of the source leave `¯\\\_(ツ)\_/¯` in the message, because
 * Markdown uses up one level of them when it is shown.
 */
const messageCommand = (description: string, message: (text: string) => string, type = ''): Command => ({
    description,
    hint: '[message]',
    run({chat, user, channel, rootId, text}) {
        // Has to come before `createPost`, as it stops the command by throwing.
        assertPermission(chat, user, 'create_post', {channelId: channel.id});
        createPost(chat, user, {channel_id: channel.id, root_id: rootId, message: message(text), type});
        return undefined;
    },
});

/**
 * Serves two commands, because `field` is both the choice and the key of the change. A bare
 * "/header" is not rejected here, but passes on an empty text.
 */
const channelTextCommand = (field: 'header' | 'purpose', description: string): Command => ({
    description,
    hint: '[text]',
    run({chat, user, channel, text}) {
        assertCanManage(chat, user, channel, 'properties');
        updateChannel(chat, user, channel, {[field]: text});
        return undefined;
    },
});

/**
 * The name has to be a key of `DIALOGS`. A wrong one shows up only when somebody runs the command,
 * because `openDialog` looks it up then.
 */
const dialogCommand = (dialog: string, description: string): Command => ({
    description,
    run: ({chat, user}) => ({trigger_id: openDialog(chat, user, dialog)}),
});

/** Returns the public channels of the team that the user may read. Guests may only read their own. */
const getPublicChannels = ({chat, user, team}: Pick<CommandCall, 'chat' | 'user' | 'team'>) =>
    [...chat.db.channels.values()].filter(
        channel =>
            channel.team_id === team.id &&
            channel.type === General.OPEN_CHANNEL &&
            !channel.delete_at &&
            canRead(chat, user, channel),
    );

/**
 * The keys have to be in lower case, because `parseCommand` converts what the user types. Their
 * order is the order in which `listCommands` returns them.
 */
const COMMANDS: Record<string, Command> = {
    online: statusCommand(General.ONLINE, 'Set your status to online'),
    away: statusCommand(General.AWAY, 'Set your status to away'),
    dnd: statusCommand(General.DND, 'Do not disturb: no notifications'),
    offline: statusCommand(General.OFFLINE, 'Set your status to offline'),
    me: messageCommand('Say what you are doing', text => `*${text}*`, Posts.POST_TYPES.ME),
    shrug: messageCommand('Add ¯\\_(ツ)_/¯ to your message', text => `${text} ¯\\\\\\_(ツ)\\_/¯`.trim()),
    header: channelTextCommand('header', 'Edit the channel header'),
    purpose: channelTextCommand('purpose', 'Edit the channel purpose'),
    join: {
        description: 'Join a public channel',
        hint: '[channel]',
        // Uses the same list that `run` searches, so that a suggested name is also found when the
        // command is sent.
        choices: call => getPublicChannels(call).map(({name, display_name}) => [name, display_name]),
        run({text, ...call}) {
            const {chat, user, team} = call;
            // "~planning" and "planning" find the same channel. Private, deleted and unreadable
            // channels are not in the list, so they lead to the same error as a name that does not
            // exist.
            const channel = getPublicChannels(call).find(({name}) => name === text.replace(/^~/, ''));
            if (!channel) {
                throw createCommandError(`There is no public channel "${text}".`);
            }
            // Being able to read a channel is not enough to join it; this is a separate permission
            // in the team.
            assertPermission(chat, user, 'join_public_channels', {teamId: team.id});
            joinChannel(chat, user, channel);
            return {goto_location: `${chat.db.config.SiteURL}/${team.name}/channels/${channel.name}`};
        },
    },
    invite: {
        description: 'Add someone to this channel',
        hint: '@[username]',
        run({chat, user, channel, text}) {
            const invited = findUser(chat, 'username', text.replace(/^@/, ''));
            // Membership counts in the channel's team, not in the one where the command was typed.
            // If the channel's team has no entry, nobody can be invited.
            if (!invited || !chat.db.teamMembers.get(channel.team_id)?.has(invited.id)) {
                throw createCommandError(`"${text}" is nobody in this team.`);
            }
            // Checked after the name, so a misspelt name is reported first, but before the
            // membership changes.
            assertCanManage(chat, user, channel, 'members');
            joinChannel(chat, invited, channel, {by: user});
            return undefined;
        },
    },
    leave: {
        description: 'Leave this channel',
        run({chat, user, team, channel}) {
            // Comes before `leaveChannel`, so that a refusal changes nothing. The default channel
            // has to stay, because the answer below sends the client there.
            if (channel.team_id === '' || channel.name === General.DEFAULT_CHANNEL) {
                throw createCommandError('You cannot leave this channel.');
            }
            leaveChannel(chat, user, channel);
            return {goto_location: `${chat.db.config.SiteURL}/${team.name}/channels/${General.DEFAULT_CHANNEL}`};
        },
    },
    msg: {
        description: 'Send someone a direct message',
        hint: '@[username] [message]',
        run({chat, user, team, text}) {
            const [name = '', ...words] = text.replace(/^@/, '').split(' ');
            const other = findUser(chat, 'username', name);
            // Users who exist but are hidden from the caller get the same error as unknown names,
            // which doesn't give them away.
            if (!other || !canSeeUser(chat, user)(other)) {
                throw createCommandError(`There is nobody called "${name}".`);
            }
            const {id} = createDirectChannel(chat, user, other);
            if (words.length > 0) {
                createPost(chat, user, {channel_id: id, message: words.join(' ')});
            }
            return {goto_location: `${chat.db.config.SiteURL}/${team.name}/messages/@${other.username}`};
        },
    },
    sensors: {
        description: 'Tells only you how the sensors are',
        run({chat, user, channel, rootId}) {
            sendEphemeralPost(chat, user, channel, {message: '241 sensors, **3 thirsty** :seedling:', root_id: rootId});
            return undefined;
        },
    },
    docs: {description: 'Open the handbook', run: ({chat}) => ({goto_location: chat.db.config.HelpLink})},
    timeoff: dialogCommand('timeoff', 'Ask for time off'),
    trial: dialogCommand('trial', 'Apply for a trial, with every field that a form can have'),
    pump: dialogCommand('pump', 'Switch off the pump'),
};

/** Splits "/header Hello there" into "header" and "Hello there". */
function parseCommand(line: string): [trigger: string, text: string] {
    // "/Away  now", with two spaces, gives "Away" and the rest "", "now"; trimming the joined rest
    // leaves "now". Spaces within the text survive, because joining undoes the split.
    const [word = '', ...rest] = line.trim().slice(1).split(' ');
    return [word.toLowerCase(), rest.join(' ').trim()];
}

/**
 * Runs a built-in command, given as a line such as "/away now". Throws if it does not exist, its arguments are wrong,
 * or the user may not use it.
 */
export function executeCommand(call: Omit<CommandCall, 'text'>, line: string): CommandAnswer {
    const [trigger, text] = parseCommand(line);
    // A plain lookup would also find what objects inherit, so that "/constructor" would count as a
    // command.
    if (!Object.hasOwn(COMMANDS, trigger)) {
        throw new ApiError(
            404,
            'api.command.execute_command.not_found.app_error',
            `There is no command "/${trigger}". Begin a message with a space to send it as it is.`,
        );
    }
    // Commands that return undefined get an empty object here, so callers can read the answer's
    // fields without a check.
    return COMMANDS[trigger]?.run({...call, text}) ?? {};
}

/** Returns the built-in commands, which have no id, and the team's own commands. */
export function listCommands({db}: Chat, teamId: string): CommandRecord[] {
    const builtIn = Object.entries(COMMANDS).map(([trigger, {description, hint = ''}]) => ({
        id: '',
        trigger,
        team_id: '',
        display_name: trigger,
        description,
        auto_complete: true,
        auto_complete_desc: description,
        auto_complete_hint: hint,
    }));
    // Triggers are not compared, so a team's command with the name of a built-in one is listed
    // beside it.
    const custom = [...db.commands.values()].filter(command => command.team_id === teamId);
    return [...builtIn, ...custom];
}

/** Suggests the arguments for a built-in command whose name is complete. Returns none for others. */
export function suggestCommands(call: Pick<CommandCall, 'chat' | 'user' | 'team'>, line: string): CommandSuggestion[] {
    const [trigger, text] = parseCommand(line);
    // An unfinished name such as "/jo" finds nothing here, and so gets no suggestions.
    const command = Object.hasOwn(COMMANDS, trigger) ? COMMANDS[trigger] : undefined;
    if (!command) {
        return [];
    }
    const {hint = '', description, choices} = command;
    if (!choices) {
        // Completes to what is already typed, without the slash, so that accepting it leaves the
        // arguments alone and only the hint is new.
        return [{Complete: line.slice(1), Suggestion: '', Hint: hint, Description: description}];
    }
    // "/join pl" keeps the names that begin with "pl", and completes to "join planning", for
    // instance. Without a text, all choices stay, because every name begins with an empty text.
    return choices(call)
        .filter(([value]) => value.startsWith(text))
        .map(([value, about]) => ({
            Complete: `${trigger} ${value}`,
            Suggestion: value,
            Hint: '',
            Description: about,
        }));
}
