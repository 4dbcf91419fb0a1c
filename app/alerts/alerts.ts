import type {MessageId} from '@/i18n/messages';
import type {FormatText, TextValues} from '@/i18n/use_text';
import {isNetworkFailure} from '@/model/server_error';
import {Alert, type AlertButton} from '@/navigation/alert';

const NETWORK_REQUEST_FAILED = 'Network request failed';

/** Tells of an error in its own words, or in ours where it has none or only says that the server was not reached. */
export function alertErrorWithFallback(
    formatText: FormatText,
    error: unknown,
    fallback: MessageId,
    values?: TextValues,
    buttons?: AlertButton[],
): void {
    const {message} = (error ?? {}) as {message?: string};
    const isUnreachable = message === NETWORK_REQUEST_FAILED || isNetworkFailure(error);
    Alert.alert('', !message || isUnreachable ? formatText(fallback, values) : message, buttons);
}

interface Result {
    data?: unknown;
    error?: unknown;
}

const FORBIDDEN = 403;

/** Tells of the first of some results that failed for want of a permission. */
export function alertErrorIfInvalidPermissions(results: Result | readonly Result[]): void {
    const errors = [results].flat().map(({error}) => error as {status_code?: number; message?: string} | undefined);
    const refusal = errors.find(error => error?.status_code === FORBIDDEN);
    if (refusal) {
        Alert.alert(refusal.message ?? '');
    }
}

export const permalinkBadTeam = (formatText: FormatText): void =>
    alertErrorWithFallback(formatText, undefined, 'mobile.server_link.unreachable_team.error');

export const errorBadChannel = (formatText: FormatText): void =>
    alertErrorWithFallback(formatText, undefined, 'mobile.server_link.unreachable_channel.error');

export const errorBadUser = (formatText: FormatText): void =>
    alertErrorWithFallback(formatText, undefined, 'mobile.server_link.unreachable_user.error');

export const badDeepLink = (formatText: FormatText): void =>
    Alert.alert(formatText('mobile.server_link.error.title'), formatText('mobile.server_link.error.text'));
