import type {CommandRecord, CommandSuggestion, InteractiveDialogRecord} from '@/model/integrations';
import type {IntegrationsState} from '@/store/state';
import type {ById} from '@/utils/records';
import {byId, put, putAll} from '@/utils/records';
import {combine, slice} from '../slice';

export interface IntegrationActions {
    RECEIVED_COMMAND: {data: CommandRecord};
    RECEIVED_COMMANDS: {data: CommandRecord[]};
    RECEIVED_COMMAND_SUGGESTIONS: {data: CommandSuggestion[]};
    RECEIVED_COMMAND_SUGGESTIONS_FAILURE: {error?: unknown};
    RECEIVED_DIALOG_TRIGGER_ID: {data: string};
    RECEIVED_DIALOG: {data: InteractiveDialogRecord};
}

/** The server's built-in commands have no id. */
const builtIn = (commands: CommandRecord[]) => commands.filter(({id}) => !id);
const custom = (commands: CommandRecord[]) => commands.filter(({id}) => id);

export const integrations = combine<IntegrationsState>({
    commands: slice<ById<CommandRecord>>(
        {},
        {
            RECEIVED_COMMANDS: (commands, {data}) => putAll(commands, custom(data), byId),
            RECEIVED_COMMAND: (commands, {data}) => (data.id ? put(commands, data.id, data) : commands),
        },
    ),
    systemCommands: slice<ById<CommandRecord>>(
        {},
        {
            RECEIVED_COMMANDS: (_, {data}) => putAll({}, builtIn(data), command => command.trigger),
            RECEIVED_COMMAND: (commands, {data}) => (data.id ? commands : put(commands, data.trigger, data)),
        },
    ),
    dialogTriggerId: slice('', {RECEIVED_DIALOG_TRIGGER_ID: (_, {data}) => data}),
    dialog: slice<InteractiveDialogRecord | null>(null, {RECEIVED_DIALOG: (_, {data}) => data}),
    commandAutocompleteSuggestions: slice<CommandSuggestion[]>([], {
        RECEIVED_COMMAND_SUGGESTIONS: (_, {data}) => data,
        RECEIVED_COMMAND_SUGGESTIONS_FAILURE: () => [],
    }),
});
