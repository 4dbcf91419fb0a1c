/*
 * Shows a moment as text in a time element, written for the current locale.
 */
import type {ComponentProps} from 'react';
import {useLocale} from '@/i18n/locale_provider';
import {type DatePattern, formatDate, type Moment, type ZoneChoice} from '@/utils/format_date';

interface Props extends Omit<ComponentProps<'time'>, 'children'> {
    value: Moment;
    format?: DatePattern;
    timezone?: ZoneChoice;
    testID?: string;
}

export function DateText({value, format = 'ddd, MMM DD, YYYY', timezone, testID, ...rest}: Props) {
    const locale = useLocale();
    // The remaining attributes come last, so a `data-testid` among them would win over `testID`.
    return (
        <time data-testid={testID} {...rest}>
            {formatDate(value, format, locale, timezone)}
        </time>
    );
}
