import type {MessageId} from '@/i18n/messages';
import type {FormatText} from '@/i18n/use_text';
import {isNetworkFailure, type ServerRequestError} from './server_error';

/** Why a call failed, in the server's words. One that was not reached has none of its own. */
export function failureText(text: FormatText, error: unknown): string {
    if (isNetworkFailure(error)) {
        return text('mobile.failed_network_action.title');
    }
    const {intl, message} = error as Partial<ServerRequestError>;
    return intl ? text(intl.id as MessageId) : (message ?? '');
}
