import {useCallback} from 'react';
import type {TextValues} from './format_message';
import {useLocale} from './locale_provider';
import {getTextIn} from './locales';
import type {MessageId} from './messages';

export type FormatText = (id: MessageId, values?: TextValues) => string;

/** Returns a function that formats texts in the user's language: `text('mobile.channel_info.alertYes')`. */
export function useText(): FormatText {
    const locale = useLocale();
    return useCallback((id, values) => getTextIn(locale, id, values), [locale]);
}
