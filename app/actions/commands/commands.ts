import {type AsyncAction, bindClientFunc, callServer, reportFailure} from '@/actions/server_call';
import {analytics} from '@/analytics';
import type {CommandArgs, CommandResponse} from '@/client/integrations';
import type {CommandRecord, CommandSuggestion} from '@/model/integrations';
import {perServices} from '@/services';
import {latestOnly} from '@/utils/latest_only';

/*
 * This folder handles slash commands, which the server defines. run_command.ts runs the command that the user has
 * typed, suggest_commands.ts suggests commands while the user types, and this file holds the requests. Commands of apps
 * are parsed in app/apps/commands.
 */

/** Loads a page of the slash commands that can be suggested in a team. */
export const getAutocompleteCommands = (teamId: string, page?: number, perPage?: number) =>
    bindClientFunc<CommandRecord[]>({
        clientFunc: client => client.getAutocompleteCommandsList(teamId, page, perPage),
        onSuccess: 'RECEIVED_COMMANDS',
    });

const getLatestRequest = perServices('latest command request', latestOnly);

/**
 * Asks the server for suggestions while the user types, and stores them. The answer to an earlier text is not stored.
 */
export const getCommandAutocompleteSuggestions =
    (userInput: string, teamId: string, args: CommandArgs): AsyncAction<CommandSuggestion[]> =>
    async (dispatch, _getState, services) => {
        const isLatest = getLatestRequest(services)();
        analytics.trackCommand('get_suggestions_initiated', userInput);
        const result = await dispatch(
            callServer(client => client.getCommandAutocompleteSuggestionsList(userInput, teamId, args), {
                report: false,
            }),
        );
        const {data, error} = result;
        if (data) {
            analytics.trackCommand('get_suggestions_success', userInput);
        } else {
            analytics.trackCommand('get_suggestions_failed', userInput, String((error as Error).message));
            dispatch(reportFailure(error, {signsOut: false}));
        }
        if (isLatest()) {
            dispatch(
                data
                    ? {type: 'RECEIVED_COMMAND_SUGGESTIONS', data}
                    : {type: 'RECEIVED_COMMAND_SUGGESTIONS_FAILURE', error},
            );
        }
        return result;
    };

/** Runs a slash command on the server. Unlike `runCommand`, leaves the response to the caller. */
export const executeCommand = (command: string, args?: CommandArgs) =>
    bindClientFunc<CommandResponse>({clientFunc: client => client.executeCommand(command, args)});
