import {type ComponentProps, createElement, type ReactNode} from 'react';
import {useLocale} from '@/i18n/locale_provider';
import {formatTextIn} from '@/i18n/locales';
import type {MessageId} from '@/i18n/messages';

/** The id of a translated text. Other ids, such as those in server errors, need a default text. */
export type MessageDescriptor = {id: MessageId; defaultMessage?: undefined} | {id: string; defaultMessage: string};

type Props = MessageDescriptor &
    Omit<ComponentProps<'span'>, 'id' | 'children'> & {
        /** The values for the placeholders. An element is inserted at the position of its placeholder. */
        values?: Record<string, ReactNode>;
        as?: 'span' | 'p' | 'h1' | 'h2' | 'h3' | 'label' | 'div';
        testID?: string;
    };

/** A translated text. */
export function IntlText({id, defaultMessage, values = {}, as: Element = 'span', testID, ...rest}: Props) {
    const parts = formatTextIn(useLocale(), id as MessageId, values, defaultMessage);
    return createElement(Element, {'data-testid': testID, ...(rest as object)}, ...parts);
}
