import type {CommandRecord, CommandSuggestion, InteractiveDialogRecord} from '@/model/integrations';
import type {IntegrationsState} from '@/store/state';
import type {ById} from '@/utils/records';
import {byId, drop, patch, put, putAll} from '@/utils/records';
import {combineReducers, slice} from '../slice';

export interface IntegrationTypes {
    RECEIVED_COMMANDS: {data: CommandRecord[]};
    RECEIVED_COMMAND_SUGGESTIONS: {data: CommandSuggestion[]};
    RECEIVED_COMMAND_SUGGESTIONS_FAILURE: {error?: unknown};
    /** `channelId` and `rootId` are the place where the user has asked for the dialog. */
    RECEIVED_DIALOG_TRIGGER_ID: {data: string; channelId?: string; rootId?: string};
    RECEIVED_DIALOG: {data: InteractiveDialogRecord};

    /* Unused: only app/unused dispatches these, if anything. */
    RECEIVED_COMMAND: {data: CommandRecord};
    RECEIVED_COMMAND_TOKEN: {data: {id: string; token: string}};
    DELETED_COMMAND: {data: {id: string}};
}

/** Custom commands have an id, and the server's built-in ones have none. */
const isCustom = ({id}: CommandRecord) => id !== undefined && id !== '';
const isBuiltIn = (command: CommandRecord) => !isCustom(command);

/**
 * Slash commands, and the dialog that an integration has opened. `commands` holds the custom commands, `systemCommands`
 * the built-in ones.
 */
export const integrations = combineReducers<IntegrationsState>({
    commands: slice<ById<CommandRecord>>(
        {},
        {
            RECEIVED_COMMANDS: (commands, {data}) => putAll(commands, data.filter(isCustom), byId),
            RECEIVED_COMMAND: (commands, {data}) => (isCustom(data) ? put(commands, data.id, data) : commands),
            RECEIVED_COMMAND_TOKEN: (commands, {data}) => patch(commands, data.id, {token: data.token}),
            DELETED_COMMAND: (commands, {data}) => drop(commands, data.id),
        },
    ),
    systemCommands: slice<ById<CommandRecord>>(
        {},
        {
            RECEIVED_COMMANDS: (_, {data}) => putAll({}, data.filter(isBuiltIn), command => command.trigger),
            RECEIVED_COMMAND: (commands, {data}) => (isCustom(data) ? commands : put(commands, data.trigger, data)),
        },
    ),
    dialogTriggerId: slice('', {RECEIVED_DIALOG_TRIGGER_ID: (_, {data}) => data}),
    dialogChannelId: slice('', {RECEIVED_DIALOG_TRIGGER_ID: (_, {channelId = ''}) => channelId}),
    dialogRootId: slice('', {RECEIVED_DIALOG_TRIGGER_ID: (_, {rootId = ''}) => rootId}),
    dialog: slice<InteractiveDialogRecord | null>(null, {RECEIVED_DIALOG: (_, {data}) => data}),
    commandAutocompleteSuggestions: slice<CommandSuggestion[]>([], {
        RECEIVED_COMMAND_SUGGESTIONS: (_, {data}) => data,
        RECEIVED_COMMAND_SUGGESTIONS_FAILURE: () => [],
    }),
});
