import type {ComponentProps} from 'react';
import {type DatePattern, formatDate, type Moment, type ZoneChoice} from '@/i18n/format_date';
import {useLocale} from '@/i18n/locale_provider';

interface Props extends Omit<ComponentProps<'time'>, 'children'> {
    value: Moment;
    format?: DatePattern;
    timezone?: ZoneChoice;
    testID?: string;
}

/** A date in the user's language, by default in the time zone of the device. */
export function DateText({value, format = 'ddd, MMM DD, YYYY', timezone, testID, ...rest}: Props) {
    const locale = useLocale();
    return (
        <time data-testid={testID} {...rest}>
            {formatDate(value, format, locale, timezone)}
        </time>
    );
}
