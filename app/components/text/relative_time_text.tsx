import type {ComponentProps} from 'react';
import {useNow} from '@/hooks/use_now';
import {formatDistance} from '@/i18n/format_duration';
import {useLocale} from '@/i18n/locale_provider';

interface Props extends Omit<ComponentProps<'time'>, 'children'> {
    value: number;
    /** Without it, the text stays as it was first drawn. */
    updateIntervalInSeconds?: number;
    testID?: string;
}

/** How long ago something was. */
export function RelativeTimeText({value, updateIntervalInSeconds, testID, ...rest}: Props) {
    const locale = useLocale();
    const now = useNow(updateIntervalInSeconds);
    return (
        <time data-testid={testID} {...rest}>
            {formatDistance(value - now, locale)}
        </time>
    );
}
