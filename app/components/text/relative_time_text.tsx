import type {ComponentProps} from 'react';
import {useNow} from '@/hooks/use_now';
import {formatDistance} from '@/i18n/format_duration';
import {useLocale} from '@/i18n/locale_provider';

interface Props extends Omit<ComponentProps<'time'>, 'children'> {
    value: number;
    /** By default, the text is not updated. */
    updateIntervalInSeconds?: number;
    testID?: string;
}

/** A time relative to now, such as "5 minutes ago". */
export function RelativeTimeText({value, updateIntervalInSeconds, testID, ...rest}: Props) {
    const locale = useLocale();
    const now = useNow(updateIntervalInSeconds);
    return (
        <time data-testid={testID} {...rest}>
            {formatDistance(value - now, locale)}
        </time>
    );
}
