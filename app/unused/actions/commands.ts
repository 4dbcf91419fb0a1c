/*
 * Lists the commands of a team and adds new ones; a list and a single command are reported to the
 * store under different action types.
 */
import {bindClientFunc} from '@/actions/server_call';
import type {CommandRecord} from '@/model/integrations';

export const getCommands = (teamId: string) =>
    bindClientFunc<CommandRecord[]>({
        clientFunc: client => client.getCommandsList(teamId),
        onSuccess: 'RECEIVED_COMMANDS',
    });

export const addCommand = (command: Partial<CommandRecord>) =>
    bindClientFunc<CommandRecord>({
        clientFunc: client => client.addCommand(command),
        onSuccess: 'RECEIVED_COMMAND',
    });
