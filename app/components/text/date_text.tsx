import type {ComponentProps} from 'react';
import {type DatePattern, formatDate, type Moment, type ZoneChoice} from '@/i18n/format_date';
import {useLocale} from '@/i18n/locale_provider';

interface Props extends Omit<ComponentProps<'time'>, 'children'> {
    value: Moment;
    format?: DatePattern;
    timezone?: ZoneChoice;
    testID?: string;
}

export function DateText({value, format = 'ddd, MMM DD, YYYY', timezone, testID, ...rest}: Props) {
    const locale = useLocale();
    return (
        <time data-testid={testID} {...rest}>
            {formatDate(value, format, locale, timezone)}
        </time>
    );
}
