import type {CommandRecord, CommandSuggestion, DialogSubmission} from '@/model/integrations';
import {PER_PAGE_DEFAULT} from './constants';
import type {ClientCore} from './core';
import {dialogAnswerShape} from './form_shapes';
import {path} from './path';
import {commandShape} from './response_shapes';
import {list, record} from './shape';

/** The place where a command is typed. */
export type CommandArgs = {
    channel_id?: string;
    team_id?: string;
    /** Set inside a thread. */
    root_id?: string;
};

export interface CommandResponse {
    /** The id of the interactive dialog to open. */
    trigger_id?: string;
    /** A link to follow. */
    goto_location?: string;
}

/**
 * Operations for slash commands and interactive dialogs. The buttons and menus of posts are in `PostsMixin`, and
 * apps in `AppsMixin`.
 */
export const IntegrationsMixin = (api: ClientCore) => ({
    getCommandsList: (team_id: string) => api.get(list(commandShape), path`/commands`, {team_id}),
    getAutocompleteCommandsList: (teamId: string, page = 0, per_page = PER_PAGE_DEFAULT) =>
        api.get(list(commandShape), path`/teams/${teamId}/commands/autocomplete`, {page, per_page}),
    getCommandAutocompleteSuggestionsList: (user_input: string, teamId: string, args: CommandArgs) =>
        api.get(list(record<CommandSuggestion>()), path`/teams/${teamId}/commands/autocomplete_suggestions`, {
            ...args,
            user_input,
        }),
    executeCommand: (command: string, args: CommandArgs = {}) =>
        api.track('api_integrations_used').post(record<CommandResponse>(), path`/commands/execute`, {command, ...args}),
    addCommand: (command: Partial<CommandRecord>) =>
        api.track('api_integrations_created').post(commandShape, path`/commands`, command),
    submitInteractiveDialog: (submission: DialogSubmission) =>
        api
            .track('api_interactive_messages_dialog_submitted')
            .post(dialogAnswerShape, path`/actions/dialogs/submit`, submission),
});
