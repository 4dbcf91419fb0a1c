import type {ErrorEntry} from '@/model/requests';
import {slice} from '../slice';

export const errors = slice<ErrorEntry[]>([], {
    LOG_ERROR: (entries, {displayable, error}) => [...entries, {displayable, error, date: new Date().toUTCString()}],
    DISMISS_ERROR: (entries, {index}) => entries.filter((_, position) => position !== index),
    RESTORE_ERRORS: (_, {data}) => data,
    CLEAR_ERRORS: () => [],
});
