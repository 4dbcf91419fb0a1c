import type {ComponentProps} from 'react';
import {useNow} from '@/hooks/use_now';
import {formatDistance} from '@/i18n/format_duration';
import {useLocale} from '@/i18n/locale_provider';

interface Props extends Omit<ComponentProps<'time'>, 'children'> {
    value: number;
    updateIntervalInSeconds?: number;
    testID?: string;
}

/**
 * How long ago a time of the server was, such as "5 minutes ago". Without an interval, it is not updated. The app knows the
 * server's clock only to a second or so. A time that seems to be in the future counts as now.
 */
export function RelativeTimeText({value, updateIntervalInSeconds, testID, ...rest}: Props) {
    const locale = useLocale();
    const now = useNow(updateIntervalInSeconds);
    return (
        <time data-testid={testID} {...rest}>
            {formatDistance(Math.min(value - now, -1), locale)}
        </time>
    );
}
