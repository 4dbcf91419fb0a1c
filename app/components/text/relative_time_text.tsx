import type {ComponentProps} from 'react';
import {useNow} from '@/hooks/use_now';
import {formatDistance} from '@/i18n/format_duration';
import {useLocale} from '@/i18n/locale_provider';

interface Props extends Omit<ComponentProps<'time'>, 'children'> {
    value: number;
    updateIntervalInSeconds?: number;
    testID?: string;
}

/** A time relative to now, such as "5 minutes ago". Without an interval, it is not updated. */
export function RelativeTimeText({value, updateIntervalInSeconds, testID, ...rest}: Props) {
    const locale = useLocale();
    const now = useNow(updateIntervalInSeconds);
    return (
        <time data-testid={testID} {...rest}>
            {formatDistance(value - now, locale)}
        </time>
    );
}
