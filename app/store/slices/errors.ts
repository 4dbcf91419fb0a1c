import type {ErrorEntry} from '@/model/requests';
import {type NoData, slice} from '../slice';

export interface ErrorTypes {
    LOG_ERROR: {displayable: boolean; error: unknown};
    CLEAR_ERRORS: NoData;

    /* Unused: only app/unused dispatches these, if anything. */
    DISMISS_ERROR: {index: number};
    /** Replaces the whole log. */
    RESTORE_ERRORS: {data: ErrorEntry[]};
}

/** The log is stored on the device, and while the server can't be reached, each retry of a load adds an error. */
const MAX_ERRORS = 100;

/** The latest errors, the oldest first. */
export const errors = slice<ErrorEntry[]>([], {
    LOG_ERROR: (entries, {displayable, error}) =>
        [...entries, {displayable, error, date: new Date().toUTCString()}].slice(-MAX_ERRORS),
    DISMISS_ERROR: (entries, {index}) => entries.filter((_, position) => position !== index),
    CLEAR_ERRORS: () => [],
    RESTORE_ERRORS: (_, {data}) => data,
});
