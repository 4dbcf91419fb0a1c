import type {ErrorEntry} from '@/model/requests';
import {type NoData, slice} from '../slice';

export interface ErrorActions {
    DISMISS_ERROR: {index: number};
    LOG_ERROR: {displayable: boolean; error: unknown};
    CLEAR_ERRORS: NoData;
    /** Replaces the whole log. */
    RESTORE_ERRORS: {data: ErrorEntry[]};
}

/** The error log, the oldest first. */
export const errors = slice<ErrorEntry[]>([], {
    LOG_ERROR: (entries, {displayable, error}) => [...entries, {displayable, error, date: new Date().toUTCString()}],
    DISMISS_ERROR: (entries, {index}) => entries.filter((_, position) => position !== index),
    CLEAR_ERRORS: () => [],
    RESTORE_ERRORS: (_, {data}) => data,
});
