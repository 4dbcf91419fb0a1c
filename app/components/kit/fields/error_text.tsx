import {IntlText} from '@/components/text/intl_text';
import {concatStyles} from '@/styles/class_names';

/** A translated text, an error of the server with its message, or an error with a message id of the app. */
export type ShownError =
    string | {message?: string; intl?: {id: string; defaultMessage: string; values?: Record<string, string | number>}};

interface Props {
    error?: ShownError | null;
    id?: string;
    className?: string;
    testID?: string;
}

/** Shows an error. Renders nothing without one. */
export function ErrorText({error, id, className, testID}: Props) {
    const {intl, message} = typeof error === 'string' ? {message: error} : (error ?? {});
    if (!intl && !message) {
        return null;
    }
    return (
        <p id={id} role="alert" className={concatStyles('error', className)} data-testid={testID}>
            {intl ? <IntlText {...intl} /> : message}
        </p>
    );
}
