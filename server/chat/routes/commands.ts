/*
 * Connects the client's command box and dialogs to the integrations. Requests name their team, and
 * for some calls their channel, by id. These ids are resolved against what the user may see before
 * a command is listed, stored or run. Execution and dialogs gather the chat, the user and the
 * resolved records into one object, which the integration code receives as its context.
 */
import type {Chat} from '../chat';
import {type Ctx, isRecord, paginate, type Routes, readRecord, textField} from '../http';
import {executeCommand, listCommands, suggestCommands} from '../integrations/commands';
import {submitDialog} from '../integrations/dialogs/dialogs';
import {canRead, getReadableChannel} from '../rules/channels/channel_access';
import {assertPermission} from '../rules/permissions';
import {assertVisible} from '../rules/teams';
import {teamFromPath} from './teams';

/**
 * For ids that come from a query or a body. An unknown id reaches assertVisible as undefined,
 * which leaves it to that one check to treat missing and hidden teams.
 */
const getTeam = (chat: Chat, c: Ctx, id: string) => assertVisible(chat, c.get('user'), chat.db.teams.get(id));

/** Slash commands with their suggestions, and the answers to dialogs. */
export const commands: Routes = (api, chat) => {
    api.get('/commands', c => c.json(listCommands(chat, getTeam(chat, c, c.req.query('team_id') ?? '').id)));

    api.post('/commands', async c => {
        const body = await readRecord(c);
        const team = getTeam(chat, c, textField(body, 'team_id'));
        assertPermission(chat, c.get('user'), 'manage_slash_commands', {teamId: team.id});
        // Built field by field, so a client can't choose the id or store extra fields. The team id
        // comes from the checked record. Automatic completion is on only for the JSON value true,
        // not for the text "true".
        const command = {
            id: chat.newId(),
            team_id: team.id,
            trigger: textField(body, 'trigger'),
            display_name: textField(body, 'display_name'),
            description: textField(body, 'description'),
            auto_complete: body.auto_complete === true,
            auto_complete_desc: textField(body, 'auto_complete_desc'),
            auto_complete_hint: textField(body, 'auto_complete_hint'),
        };
        chat.db.commands.set(command.id, command);
        return c.json(command, 201);
    });

    api.post('/commands/execute', async c => {
        const body = await readRecord(c);
        const user = c.get('user');
        const channel = getReadableChannel(chat, user, textField(body, 'channel_id'));
        const team = getTeam(chat, c, textField(body, 'team_id'));
        // Asked for the channel and not the team, so the right to use commands can differ between
        // channels. It follows the lookup, which has already refused channels that the user can't
        // read.
        assertPermission(chat, user, 'use_slash_commands', {channelId: channel.id});
        const call = {chat, user, team, channel, rootId: textField(body, 'root_id')};
        return c.json(executeCommand(call, textField(body, 'command')));
    });

    // The same list as GET /commands, but with the team in the path and cut into pages.
    api.get('/teams/:team_id/commands/autocomplete', c =>
        c.json(paginate(c, listCommands(chat, teamFromPath(chat, c).id))),
    );

    api.get('/teams/:team_id/commands/autocomplete_suggestions', c =>
        c.json(
            suggestCommands({chat, user: c.get('user'), team: teamFromPath(chat, c)}, c.req.query('user_input') ?? ''),
        ),
    );

    api.post('/actions/dialogs/submit', async c => {
        const body = await readRecord(c);
        const user = c.get('user');
        // A channel that is missing or unreadable doesn't stop the submission. It goes on as
        // undefined, so code that handles dialogs has to cope without a channel.
        const channel = chat.db.channels.get(textField(body, 'channel_id'));
        const submission = {
            chat,
            user,
            channel: channel && canRead(chat, user, channel) ? channel : undefined,
            values: isRecord(body.submission) ? body.submission : {},
        };
        // The values are passed on for a cancelled dialog as well, and the last argument tells the
        // two cases apart.
        return c.json(submitDialog(textField(body, 'callback_id'), submission, body.cancelled === true));
    });
};
