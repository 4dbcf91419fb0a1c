import {type ComponentProps, createElement, type ReactNode} from 'react';
import {useLocale} from '@/i18n/locale_provider';
import {formatTextIn} from '@/i18n/locales';
import type {MessageId} from '@/i18n/messages';

/** A text of the catalogs, or one that comes from elsewhere and has a default of its own. */
export type MessageDescriptor = {id: MessageId; defaultMessage?: undefined} | {id: string; defaultMessage: string};

type Props = MessageDescriptor &
    Omit<ComponentProps<'span'>, 'id' | 'children'> & {
        /** An element among them stands in the sentence where the translation wants it. */
        values?: Record<string, ReactNode>;
        as?: 'span' | 'p' | 'h1' | 'h2' | 'h3' | 'label' | 'div';
        testID?: string;
    };

/** A text in the user's language. */
export function IntlText({id, defaultMessage, values = {}, as: Element = 'span', testID, ...rest}: Props) {
    const parts = formatTextIn(useLocale(), id as MessageId, values, defaultMessage);
    return createElement(Element, {'data-testid': testID, ...(rest as object)}, ...parts);
}
