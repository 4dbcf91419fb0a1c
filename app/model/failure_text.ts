import type {MessageId} from '@/i18n/messages';
import type {FormatText} from '@/i18n/use_text';
import {isNetworkError, mayStillRun, type ServerRequestError} from './server_error';

/**
 * Returns the message to show for a failed server call: a general one for a network error, otherwise the app's
 * translation or the server's own message.
 */
export function failureText(text: FormatText, error: unknown): string {
    if (isNetworkError(error)) {
        return text('mobile.failed_network_action.title');
    }
    const {intl, message} = error as Partial<ServerRequestError>;
    return intl ? text(intl.id as MessageId) : (message ?? '');
}

/** Like `failureText`, for commands and forms. If only the answer is missing, warns that the command may still run. */
export const commandFailureText = (text: FormatText, error: unknown): string =>
    mayStillRun(error) ? text('mobile.command.no_answer') : failureText(text, error);
