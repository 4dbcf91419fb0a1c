import {DateText} from '@/components/text/date_text';
import {IntlText} from '@/components/text/intl_text';
import {useNow} from '@/hooks/use_now';
import {createDeviceClockShift} from '@/model/users/timezone';
import {useSelector} from '@/store/react';
import {getCurrentUserTimezone} from '@/store/selectors/settings/timezone';
import {isToday, isYesterday} from '@/utils/days';
import styles from './separator.module.css';

interface Props {
    date: number;
    /** Whether the date is converted to the device's time zone already, like the date lines of a list. */
    isOnDeviceClock?: boolean;
}

function Day({date, isOnDeviceClock = false}: Props) {
    const timezone = useSelector(getCurrentUserTimezone);
    // Renders again, because a list can be open when the day ends.
    const time = useNow(60);
    const now = isOnDeviceClock ? createDeviceClockShift(timezone)(time) : time;
    if (isToday(date, now)) {
        return <IntlText id="date_separator.today" />;
    }
    return isYesterday(date, now) ? (
        <IntlText id="date_separator.yesterday" />
    ) : (
        <DateText value={date} timezone={isOnDeviceClock ? undefined : timezone} />
    );
}

/**
 * A line with the day of the posts below: "Today", "Yesterday" or the date. In search results, the first two follow the
 * device's clock, also if the user has another time zone.
 */
export const DateSeparator = (props: Props) => (
    <div className={styles.separator}>
        <Day {...props} />
    </div>
);
