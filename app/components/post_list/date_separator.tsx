import {DateText} from '@/components/text/date_text';
import {IntlText} from '@/components/text/intl_text';
import {useNow} from '@/hooks/use_now';
import {getDayNumber} from '@/model/users/timezone';
import {useSelector} from '@/store/react';
import {getCurrentUserTimezone} from '@/store/selectors/settings/timezone';
import styles from './separator.module.css';

function Day({date}: {date: number}) {
    const timezone = useSelector(getCurrentUserTimezone);
    // Renders again, because a list can be open when the day ends.
    const daysAgo = getDayNumber(useNow(60), timezone) - getDayNumber(date, timezone);
    if (daysAgo === 0) {
        return <IntlText id="date_separator.today" />;
    }
    return daysAgo === 1 ? <IntlText id="date_separator.yesterday" /> : <DateText value={date} timezone={timezone} />;
}

/** A line with the day of the posts below: "Today", "Yesterday" or the date. */
export const DateSeparator = ({date}: {date: number}) => (
    <div className={styles.separator}>
        <Day date={date} />
    </div>
);
