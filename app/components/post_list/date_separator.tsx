import {useSelector} from 'react-redux';
import {DateText} from '@/components/text/date_text';
import {IntlText} from '@/components/text/intl_text';
import {getCurrentUserTimezone} from '@/store/selectors/settings/timezone';
import {isToday, isYesterday} from '@/utils/days';
import styles from './parting.module.css';

function Day({date}: {date: number}) {
    const timezone = useSelector(getCurrentUserTimezone);
    if (isToday(date)) {
        return <IntlText id="date_separator.today" />;
    }
    return isYesterday(date) ? (
        <IntlText id="date_separator.yesterday" />
    ) : (
        <DateText value={date} timezone={timezone} />
    );
}

/** The line above the posts of a day. */
export const DateSeparator = ({date}: {date: number}) => (
    <div className={styles.parting}>
        <Day date={date} />
    </div>
);
