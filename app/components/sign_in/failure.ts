import type {ShownError} from '@/components/kit/fields/error_text';
import type {FormatText} from '@/i18n/use_text';
import {isNetworkFailure} from '@/model/server_error';

/** What to say of a failed call. A server that was not reached has no words of its own. */
export const describeFailure = (error: unknown, text: FormatText): ShownError =>
    isNetworkFailure(error) ? text('mobile.server_ping_failed') : (error as ShownError);
