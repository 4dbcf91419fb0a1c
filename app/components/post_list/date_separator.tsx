import {DateText} from '@/components/text/date_text';
import {IntlText} from '@/components/text/intl_text';
import {useSelector} from '@/store/react';
import {getCurrentUserTimezone} from '@/store/selectors/settings/timezone';
import {isToday, isYesterday} from '@/utils/days';
import styles from './parting.module.css';

interface Props {
    date: number;
    /** The date was moved to the device's clock already, as those of a list's lines are. */
    isOnDeviceClock?: boolean;
}

function Day({date, isOnDeviceClock = false}: Props) {
    const timezone = useSelector(getCurrentUserTimezone);
    if (isToday(date)) {
        return <IntlText id="date_separator.today" />;
    }
    return isYesterday(date) ? (
        <IntlText id="date_separator.yesterday" />
    ) : (
        <DateText value={date} timezone={isOnDeviceClock ? undefined : timezone} />
    );
}

/** The line above the posts of a day. */
export const DateSeparator = (props: Props) => (
    <div className={styles.parting}>
        <Day {...props} />
    </div>
);
