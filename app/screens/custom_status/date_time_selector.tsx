/*
 * Lets the user pick a day and a half hour, with the next half hour as the lower limit. It keeps
 * no state of its own: each render derives the shown time from `value`, and each choice goes
 * through `choose`, which applies the limit and reports the time as UTC text.
 */
import {DateTime} from 'luxon';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {formatDate} from '@/i18n/format_date';
import {useLocale} from '@/i18n/locale_provider';
import {getNextHalfHour, toUtcText} from '@/model/users/custom_status_expiry';
import {useSelector} from '@/store/react';
import {usesMilitaryTime} from '@/store/selectors/settings/preferences';
import {getCurrentUserTimezone} from '@/store/selectors/settings/timezone';
import {getCurrentMomentForTimezone} from '@/utils/time';
import styles from './date_time_selector.module.css';

/**
 * Runs from 0 to 1410. Index 29 is minute 870, which is 14:30.
 */
const HALF_HOURS_IN_MINUTES = Array.from({length: 48}, (_, index) => index * 30);

const getMinuteOfDay = (time: DateTime) => time.hour * 60 + time.minute;

interface Props {
    /** An ISO 8601 time. */
    value: string;
    onChange: (time: string) => void;
}

/** Selects a future date and half hour in the time zone of the user. */
export function DateTimeSelector({value, onChange}: Props) {
    const locale = useLocale();
    const zone = useSelector(getCurrentUserTimezone);
    const pattern = useSelector(usesMilitaryTime) ? 'H:mm' : 'h:mm A';
    const earliest = getNextHalfHour(getCurrentMomentForTimezone(zone));
    // A `value` that has passed is shown as the earliest time: 09:00 today becomes 14:30 if that
    // is the next half hour.
    const chosen = DateTime.max(DateTime.fromISO(value, {zone: earliest.zone}), earliest);
    // The limit is needed here too, as a new date keeps the old time of day. Going from tomorrow
    // 09:00 to today, with 14:30 as the earliest time, gives 14:30.
    const choose = (time: DateTime) => onChange(toUtcText(DateTime.max(time, earliest)));
    const day = chosen.startOf('day');
    // Sets hour and minute instead of adding minutes to midnight, so that 14:30 is still 14:30 on
    // a day when the clocks change.
    const times = HALF_HOURS_IN_MINUTES.map(minutes => day.set({hour: Math.floor(minutes / 60), minute: minutes % 60}));
    // The options follow the order of `times`, so the selected index finds the time directly.
    return (
        <div className={styles.selector}>
            <input
                type="date"
                className="field"
                aria-label="Select Date"
                value={chosen.toISODate() ?? ''}
                min={earliest.toISODate() ?? undefined}
                data-testid="clear_after.menu_item.date_and_time.button.date"
                onChange={({target}) => {
                    // Parsed as midnight in the user's zone, hence the comparison with the start
                    // of the earliest day; comparing with `earliest` itself would reject today. An
                    // incomplete date is invalid and fails the comparison.
                    const date = DateTime.fromISO(target.value, {zone: chosen.zone});
                    // While the user types a year, the date is in the past or incomplete.
                    if (date >= earliest.startOf('day')) {
                        choose(date.set({hour: chosen.hour, minute: chosen.minute}));
                    } else if (!target.value && !target.validity.badInput) {
                        // An emptied field shows the selected date again.
                        target.value = day.toISODate() ?? '';
                    }
                }}
                onBlur={({target}) => {
                    // Shows the selected date instead of a past or incomplete one.
                    target.value = day.toISODate() ?? '';
                }}
            />
            <span className="field">
                <select
                    aria-label="Select Time"
                    value={getMinuteOfDay(chosen)}
                    data-testid="clear_after.menu_item.date_and_time.button.time"
                    onChange={({target}) => choose(times[target.selectedIndex] ?? chosen)}
                >
                    {times.map(time => (
                        <option key={getMinuteOfDay(time)} value={getMinuteOfDay(time)} disabled={time < earliest}>
                            {formatDate(time.toMillis(), pattern, locale, zone)}
                        </option>
                    ))}
                </select>
                <OrvicIcon name="chevron-down" />
            </span>
        </div>
    );
}
