import type {Chat} from '../chat';
import {type Ctx, isRecord, paged, type Routes, readRecord, text} from '../http';
import {executeCommand, listCommands, suggestCommands} from '../integrations/commands';
import {submitDialog} from '../integrations/dialogs/dialogs';
import {canRead, readableChannel} from '../rules/channels/channel_access';
import {visibleTeam} from '../rules/teams';
import {demand} from '../rules/users/permissions';
import {teamOf} from './teams';

const teamNamed = (chat: Chat, c: Ctx, id: string) => visibleTeam(chat, c.get('user'), chat.db.teams.get(id));

export const commands: Routes = (api, chat) => {
    api.get('/commands', c => c.json(listCommands(chat, teamNamed(chat, c, c.req.query('team_id') ?? '').id)));

    api.post('/commands', async c => {
        const body = await readRecord(c);
        const team = teamNamed(chat, c, text(body, 'team_id'));
        demand(chat, c.get('user'), 'manage_slash_commands', {teamId: team.id});
        const command = {
            id: chat.newId(),
            team_id: team.id,
            trigger: text(body, 'trigger'),
            display_name: text(body, 'display_name'),
            description: text(body, 'description'),
            auto_complete: body.auto_complete === true,
            auto_complete_desc: text(body, 'auto_complete_desc'),
            auto_complete_hint: text(body, 'auto_complete_hint'),
        };
        chat.db.commands.set(command.id, command);
        return c.json(command, 201);
    });

    api.post('/commands/execute', async c => {
        const body = await readRecord(c);
        const user = c.get('user');
        const channel = readableChannel(chat, user, text(body, 'channel_id'));
        const team = teamNamed(chat, c, text(body, 'team_id'));
        demand(chat, user, 'use_slash_commands', {channelId: channel.id});
        const call = {chat, user, team, channel, rootId: text(body, 'root_id'), text: ''};
        return c.json(executeCommand(call, text(body, 'command')));
    });

    api.get('/teams/:team_id/commands/autocomplete', c => c.json(paged(c, listCommands(chat, teamOf(chat, c).id))));

    api.get('/teams/:team_id/commands/autocomplete_suggestions', c =>
        c.json(suggestCommands({chat, team: teamOf(chat, c)}, c.req.query('user_input') ?? '')),
    );

    api.post('/actions/dialogs/submit', async c => {
        const body = await readRecord(c);
        const user = c.get('user');
        const channel = chat.db.channels.get(text(body, 'channel_id'));
        const submission = {
            chat,
            user,
            channel: channel && canRead(chat, user, channel) ? channel : undefined,
            values: isRecord(body.submission) ? body.submission : {},
        };
        return c.json(submitDialog(text(body, 'callback_id'), submission, body.cancelled === true));
    });
};
