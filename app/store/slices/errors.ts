import {slice} from '../slice';
import type {ErrorEntry} from '../types/requests';

/** A device that is often offline would else write more of them with every year. */
const MOST = 100;

export const errors = slice<ErrorEntry[]>([], {
    LOG_ERROR: (entries, {displayable, error}) =>
        [...entries, {displayable, error, date: new Date().toUTCString()}].slice(-MOST),
    DISMISS_ERROR: (entries, {index}) => entries.filter((_, position) => position !== index),
    RESTORE_ERRORS: (_, {data}) => data,
    CLEAR_ERRORS: () => [],
});
