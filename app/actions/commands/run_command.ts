/*
 * Sends a typed slash command to an app or to the server, and reduces the outcome to an error
 * message or undefined. runCommand normalizes the text, gathers channel, team and thread into the
 * arguments, and lets the app parser tell whose command it is. Both branches get their link opener
 * before the request goes out and act on the response themselves, so the caller has only the error
 * left to show.
 */
import {afterTyping} from '@platform/typing';
import {executeCommand as executeServerCommand} from '@/actions/commands/commands';
import {expectLink} from '@/actions/links/follow_link';
import {AppCommandParser} from '@/apps/commands/app_command_parser';
import {doAppCall} from '@/apps/do_app_call';
import {postEphemeralCallResponseForCommandArgs} from '@/apps/ephemeral_answers';
import {handleAppAnswer} from '@/apps/handle_app_answer';
import {showAppForm} from '@/apps/show_app_form';
import type {CommandArgs} from '@/client/integrations';
import type {AppCallRequest} from '@/model/apps/types';
import type {DraftTarget} from '@/model/drafts';
import {commandFailureText} from '@/model/failure_text';
import {appsEnabled} from '@/store/selectors/apps';
import {getTeamIdOfChannel} from '@/store/selectors/channels/channels';
import {getFormatText} from '@/store/selectors/settings/format_text';
import type {Thunk} from '@/store/store';

/** Restores "--" where a phone keyboard has replaced it by a dash, and writes the command's name in lower case. */
const normalize = (text: string): string =>
    text.replaceAll('—', '--').replace(/^\S+/, command => command.toLowerCase());

/** An error message for the user. */
type ErrorMessage = string | undefined;

/**
 * Counts as failed when there is no data, and then returns the text for the error, or the general
 * one if that is empty. A response with both a dialog trigger and a location has both handled.
 */
const runServerCommand =
    (command: string, args: CommandArgs): Thunk<Promise<ErrorMessage>> =>
    async (dispatch, getState) => {
        const openLink = dispatch(expectLink());
        const {data, error} = await dispatch(executeServerCommand(command, args));
        if (!data) {
            const formatText = getFormatText(getState());
            return commandFailureText(formatText, error) || formatText('apps.error.unknown');
        }
        // The channel and thread come from the arguments, not from the current state, as the user
        // may have moved on during the request.
        if (data.trigger_id) {
            const {channel_id: channelId, root_id: rootId} = args;
            dispatch({type: 'RECEIVED_DIALOG_TRIGGER_ID', data: data.trigger_id, channelId, rootId});
        }
        if (data.goto_location) {
            openLink(data.goto_location);
        }
        return undefined;
    };

const runAppCommand =
    (call: AppCallRequest, args: CommandArgs): Thunk<Promise<ErrorMessage>> =>
    async dispatch => {
        const openLink = dispatch(expectLink());
        // Set by showError while handleAppAnswer is awaited, and returned afterwards. It stays
        // undefined if showError is not called.
        let fault: ErrorMessage;
        await dispatch(
            handleAppAnswer(await dispatch(doAppCall(call, 'submit')), {
                showText: (words, answer) => dispatch(postEphemeralCallResponseForCommandArgs(answer, words, args)),
                showError: words => {
                    fault = words;
                },
                openForm: form => afterTyping(() => dispatch(showAppForm(form, call))),
                openLink,
            }),
        );
        return fault;
    };

/**
 * Runs a slash command of an app or of the server. The response may open a form or a link, or show a message. Resolves
 * to an error message for the user, or to undefined.
 */
export const runCommand =
    (text: string, {channelId, rootId = ''}: DraftTarget): Thunk<Promise<ErrorMessage>> =>
    async (dispatch, getState) => {
        const teamId = getTeamIdOfChannel(getState(), channelId);
        const args = {channel_id: channelId, team_id: teamId, root_id: rootId};
        // "/Shrug —Hi" becomes "/shrug --Hi": only the first word loses its capitals.
        const command = normalize(text);
        const parser = new AppCommandParser({dispatch, getState}, {channelId, teamId, rootId});
        if (!appsEnabled(getState()) || !parser.isAppCommand(command)) {
            return dispatch(runServerCommand(command, args));
        }
        // Without a call nothing is sent, and the parser's message is the result.
        const {call, errorMessage} = await parser.composeCallFromCommand(command);
        return call ? dispatch(runAppCommand(call, args)) : errorMessage;
    };
