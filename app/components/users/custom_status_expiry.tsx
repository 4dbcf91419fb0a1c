import {useNow} from '@/hooks/use_now';
import {formatDate, type Moment} from '@/i18n/format_date';
import {useLocale} from '@/i18n/locale_provider';
import {useText} from '@/i18n/use_text';
import {describeExpiry} from '@/model/users/custom_status_expiry_text';
import {useSelector} from '@/store/react';
import {usesMilitaryTime} from '@/store/selectors/settings/preferences';
import {getCurrentUserTimezone} from '@/store/selectors/settings/timezone';

interface Props {
    time: Moment;
    /** Adds "Until" before the time. */
    showPrefix?: boolean;
    withinBrackets?: boolean;
    /** Adds the time also where a date or "Today" alone would do. */
    showTimeCompulsory?: boolean;
    /** Shows "Today" also for a time before the end of the day. */
    showToday?: boolean;
    className?: string;
    testID?: string;
}

/** The time when a custom status expires. */
export function CustomStatusExpiry({time, showPrefix, withinBrackets, className, testID, ...options}: Props) {
    const text = useText();
    const locale = useLocale();
    const zone = useSelector(getCurrentUserTimezone);
    const isMilitaryTime = useSelector(usesMilitaryTime);
    // Renders again, because the text can be on the screen when the day ends.
    useNow(60);
    const expiry = new Date(time).getTime();
    if (Number.isNaN(expiry)) {
        return null;
    }

    const {day, showTime} = describeExpiry(expiry, Date.now(), zone, options);
    const parts: string[] = [];
    if (showPrefix) {
        parts.push(text('custom_status.expiry.until'));
    }
    if (day === 'today' || day === 'tomorrow') {
        parts.push(text(`custom_status.expiry_time.${day}`));
    } else if (day) {
        parts.push(formatDate(time, day, locale, zone));
    }
    if (day && showTime) {
        parts.push(text('custom_status.expiry.at'));
    }
    if (showTime) {
        parts.push(formatDate(time, isMilitaryTime ? 'H:mm' : 'h:mm A', locale, zone));
    }
    const sentence = parts.join(' ');
    return (
        <span className={className} data-testid={testID}>
            {withinBrackets ? `(${sentence})` : sentence}
        </span>
    );
}
