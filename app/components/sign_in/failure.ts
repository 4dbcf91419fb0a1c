import type {ShownError} from '@/components/kit/fields/error_text';
import type {FormatText} from '@/i18n/use_text';
import {isNetworkError} from '@/model/server_error';

/** Returns the error to show after a failed request: the server's error, or that the server can't be reached. */
export const describeFailure = (error: unknown, text: FormatText): ShownError =>
    isNetworkError(error) ? text('mobile.server_ping_failed') : (error as ShownError);
