import type {ShownError} from '@/components/kit/fields/error_text';
import type {FormatText} from '@/i18n/use_text';
import {isNetworkError} from '@/model/server_error';

/** What to say of a failed call. A server that was not reached has no words of its own. */
export const describeFailure = (error: unknown, text: FormatText): ShownError =>
    isNetworkError(error) ? text('mobile.server_ping_failed') : (error as ShownError);
