import type {ChannelRecord} from '@/model/channels/types';
import {General} from '@/model/general';
import type {CommandRecord, CommandSuggestion} from '@/model/integrations';
import {Posts} from '@/model/posts/constants';
import type {Chat} from '../chat';
import type {TeamRow, UserRow} from '../db';
import {ApiError} from '../errors';
import {demandManaging} from '../rules/channels/channel_access';
import {joinChannel, leaveChannel} from '../rules/channels/channel_members';
import {updateChannel} from '../rules/channels/channels';
import {createDirectChannel} from '../rules/channels/conversations';
import {createPost} from '../rules/posts/posts';
import {whisper} from '../rules/posts/whisper';
import {demand} from '../rules/users/permissions';
import {setStatus} from '../rules/users/statuses';
import {findUser} from '../rules/users/users';
import {openDialog} from './dialogs/dialogs';

/** Who typed a command, and where. */
export interface CommandCall {
    chat: Chat;
    user: UserRow;
    team: TeamRow;
    channel: ChannelRecord;
    rootId: string;
    /** What follows the trigger. */
    text: string;
}

/** What the app is to do next. */
export interface CommandAnswer {
    goto_location?: string;
    trigger_id?: string;
}

interface Command {
    description: string;
    hint?: string;
    run: (call: CommandCall) => CommandAnswer | undefined;
    /** What can stand in the place of the text, with a description each. */
    choices?: (call: Pick<CommandCall, 'chat' | 'team'>) => Array<[value: string, description: string]>;
}

const refuse = (message: string) => new ApiError(400, 'api.command.execute_command.failed.app_error', message);

const becomes = (status: string, description: string): Command => ({
    description,
    run({chat, user}) {
        setStatus(chat, user.id, status);
        return undefined;
    },
});

const says = (description: string, message: (text: string) => string, type = ''): Command => ({
    description,
    hint: '[message]',
    run({chat, user, channel, rootId, text}) {
        demand(chat, user, 'create_post', {channelId: channel.id});
        createPost(chat, user, {channel_id: channel.id, root_id: rootId, message: message(text), type});
        return undefined;
    },
});

const describes = (field: 'header' | 'purpose', description: string): Command => ({
    description,
    hint: '[text]',
    run({chat, user, channel, text}) {
        demandManaging(chat, user, channel, 'properties');
        updateChannel(chat, user, channel, {[field]: text});
        return undefined;
    },
});

const opens = (dialog: string, description: string): Command => ({
    description,
    run: ({chat, user}) => ({trigger_id: openDialog(chat, user, dialog)}),
});

const publicChannels = ({db}: Chat, team: TeamRow) =>
    [...db.channels.values()].filter(
        ({team_id, type, delete_at}) => team_id === team.id && type === General.OPEN_CHANNEL && !delete_at,
    );

const COMMANDS: Record<string, Command> = {
    online: becomes(General.ONLINE, 'Set your status to online'),
    away: becomes(General.AWAY, 'Set your status to away'),
    dnd: becomes(General.DND, 'Do not disturb: no notifications'),
    offline: becomes(General.OFFLINE, 'Set your status to offline'),
    me: says('Say what you are doing', text => `*${text}*`, Posts.POST_TYPES.ME),
    shrug: says('Add ¯\\_(ツ)_/¯ to your message', text => `${text} ¯\\\\\\_(ツ)\\_/¯`.trim()),
    header: describes('header', 'Edit the channel header'),
    purpose: describes('purpose', 'Edit the channel purpose'),
    join: {
        description: 'Join a public channel',
        hint: '[channel]',
        choices: ({chat, team}) => publicChannels(chat, team).map(({name, display_name}) => [name, display_name]),
        run({chat, user, team, text}) {
            const channel = publicChannels(chat, team).find(({name}) => name === text.replace(/^~/, ''));
            if (!channel) {
                throw refuse(`There is no public channel "${text}".`);
            }
            demand(chat, user, 'join_public_channels', {teamId: team.id});
            joinChannel(chat, user, channel);
            return {goto_location: `${chat.db.config.SiteURL}/${team.name}/channels/${channel.name}`};
        },
    },
    invite: {
        description: 'Add someone to this channel',
        hint: '@[username]',
        run({chat, user, channel, text}) {
            const invited = findUser(chat, 'username', text.replace(/^@/, ''));
            if (!invited || !chat.db.teamMembers.get(channel.team_id)?.has(invited.id)) {
                throw refuse(`"${text}" is nobody in this team.`);
            }
            demandManaging(chat, user, channel, 'members');
            joinChannel(chat, invited, channel, {by: user});
            return undefined;
        },
    },
    leave: {
        description: 'Leave this channel',
        run({chat, user, team, channel}) {
            if (channel.team_id === '' || channel.name === General.DEFAULT_CHANNEL) {
                throw refuse('You cannot leave this channel.');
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
            if (!other) {
                throw refuse(`There is nobody called "${name}".`);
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
            whisper(chat, user, channel, {message: '241 sensors, **3 thirsty** :seedling:', root_id: rootId});
            return undefined;
        },
    },
    docs: {description: 'Open the handbook', run: ({chat}) => ({goto_location: chat.db.config.HelpLink})},
    timeoff: opens('timeoff', 'Ask for time off'),
    trial: opens('trial', 'Apply for a trial, with every field that a form can have'),
    pump: opens('pump', 'Switch off the pump'),
};

/** Splits "/header Hello there" into "header" and "Hello there". */
function parse(line: string): [trigger: string, text: string] {
    const [word = '', ...rest] = line.trim().slice(1).split(' ');
    return [word.toLowerCase(), rest.join(' ').trim()];
}

export function executeCommand(call: CommandCall, line: string): CommandAnswer {
    const [trigger, text] = parse(line);
    if (!Object.hasOwn(COMMANDS, trigger)) {
        throw new ApiError(
            404,
            'api.command.execute_command.not_found.app_error',
            `There is no command "/${trigger}". Begin a message with a space to send it as it is.`,
        );
    }
    return COMMANDS[trigger]?.run({...call, text}) ?? {};
}

/** The server's own commands, which have no id, and those that were added to the team. */
export function listCommands({db}: Chat, teamId: string): CommandRecord[] {
    const own = Object.entries(COMMANDS).map(([trigger, {description, hint = ''}]) => ({
        id: '',
        trigger,
        team_id: '',
        display_name: trigger,
        description,
        auto_complete: true,
        auto_complete_desc: description,
        auto_complete_hint: hint,
    }));
    const added = [...db.commands.values()].filter(command => command.team_id === teamId);
    return [...own, ...added.map(({token, ...command}) => command)];
}

export function suggestCommands(call: Pick<CommandCall, 'chat' | 'team'>, line: string): CommandSuggestion[] {
    const [trigger, text] = parse(line);
    const command = Object.hasOwn(COMMANDS, trigger) ? COMMANDS[trigger] : undefined;
    if (!command) {
        return [];
    }
    const {hint = '', description, choices} = command;
    if (!choices) {
        return [{Complete: line.slice(1), Suggestion: '', Hint: hint, Description: description}];
    }
    return choices(call)
        .filter(([value]) => value.startsWith(text))
        .map(([value, about]) => ({
            Complete: `${trigger} ${value}`,
            Suggestion: value,
            Hint: '',
            Description: about,
        }));
}
