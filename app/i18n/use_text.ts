import {useCallback} from 'react';
import type {TextValues} from './format_message';
import {useLocale} from './locale_provider';
import {getTextIn} from './locales';
import type {MessageId} from './messages';

export type FormatText = (id: MessageId, values?: TextValues) => string;

/** Gives texts in the user's language, for places that take no element: labels, placeholders, alerts. */
export function useText(): FormatText {
    const locale = useLocale();
    return useCallback((id, values) => getTextIn(locale, id, values), [locale]);
}
