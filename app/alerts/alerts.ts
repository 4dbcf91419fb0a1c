import type {TextValues} from '@/i18n/format_message';
import type {MessageId} from '@/i18n/messages';
import type {FormatText} from '@/i18n/use_text';
import {isNetworkError} from '@/model/server_error';
import {Alert, type AlertButton} from '@/navigation/alert';
import type {Question, Services} from '@/services';
import {getFormatText} from '@/store/selectors/settings/format_text';
import {getStore} from '@/store/store_holder';

const formatText: FormatText = (id, values) => getFormatText(getStore().getState())(id, values);

const NETWORK_REQUEST_FAILED = 'Network request failed';

/** The message of an error, unless it only says that the server was not reached. */
function getMessage(error: unknown): string | undefined {
    const {message} = (error ?? {}) as {message?: string};
    return message && message !== NETWORK_REQUEST_FAILED && !isNetworkError(error) ? message : undefined;
}

/**
 * Shows an alert in the user's language. The message of the `error` replaces `text`, unless it only says that the
 * server was not reached.
 */
export const tell: Services['tell'] = message => {
    const {title, text, values, error} = typeof message === 'string' ? {text: message} : message;
    Alert.alert(title && formatText(title, values), getMessage(error) ?? formatText(text, values));
};

type QuestionTexts = Record<'title' | 'text' | 'accept' | 'decline', string> & Pick<Question, 'isDestructive'>;

/** Asks a question whose texts are translated already. Closing it counts as a no. */
export const confirm = ({title, text, accept, decline, isDestructive}: QuestionTexts): Promise<boolean> =>
    new Promise(resolve =>
        Alert.alert(
            title,
            text,
            [
                {text: decline, style: 'cancel', onPress: () => resolve(false)},
                {text: accept, style: isDestructive ? 'destructive' : 'default', onPress: () => resolve(true)},
            ],
            {onSignedOut: () => resolve(false)},
        ),
    );

/** Like `confirm`, with message ids in place of translated texts. */
export const ask: Services['ask'] = ({title, text, accept, decline, values, isDestructive}) =>
    confirm({
        title: formatText(title, values),
        text: formatText(text, values),
        accept: formatText(accept, values),
        decline: formatText(decline, values),
        isDestructive,
    });

/** Shows the message of an error, or the fallback if it has none or only says that the server was not reached. */
export function alertErrorWithFallback(
    formatText: FormatText,
    error: unknown,
    fallback: MessageId,
    values?: TextValues,
    buttons?: AlertButton[],
): void {
    Alert.alert('', getMessage(error) ?? formatText(fallback, values), buttons);
}
