/*
 * Renders months as equally wide pages in a row that scrolls sideways, with buttons for the days
 * of each. The scroll position is the source of truth: the buttons only start a scroll, and the
 * scroll events then decide which page is in view. That page alone accepts focus and announces its
 * name. Pages are numbered from 0, with the opening month at `MONTHS_BACK`, and days are compared
 * as local midnights.
 */
import {memo, useEffect, useLayoutEffect, useRef, useState} from 'react';
import {IconButton} from '@/components/kit/buttons/icon_button';
import {useNow} from '@/hooks/use_now';
import {useText} from '@/i18n/use_text';
import {getDayNumber} from '@/model/users/timezone';
import {announce} from '@/navigation/announcer';
import {useSelector} from '@/store/react';
import {getCurrentUserTimezone} from '@/store/selectors/settings/timezone';
import {DAY_MS, isSameDay} from '@/utils/days';
import styles from './calendar.module.css';

const MONTHS_BACK = 24;

const range = (length: number): number[] => Array.from({length}, (_, index) => index);

/**
 * Reads the local fields, because the days are created as local midnights; a conversion to UTC
 * could change the date. January 5, 2025 gives "2025-01-05".
 */
const toText = (day: Date): string =>
    [day.getFullYear(), day.getMonth() + 1, day.getDate()].map(part => String(part).padStart(2, '0')).join('-');

interface MonthProps {
    year: number;
    /** The month from 0 to 11. Other numbers are months of earlier or later years, as in `Date`. */
    month: number;
    /** When today began. */
    today: number;
    isInView: boolean;
    onPick: Props['onPick'];
}

/**
 * `today` is a number because a new `Date` object for each render would defeat `memo`. With a
 * stable `onPick`, a scroll to the next month renders just the two months whose `isInView`
 * changes.
 */
const Month = memo(function Month({year, month, today, isInView, onPick}: MonthProps) {
    const text = useText();
    // Normalizes the month: 2025 with month -3 is October 2024. The name below must therefore use
    // the fields of `first`, not the props.
    const first = new Date(year, month);
    // Day 0 of the next month is the last day of this one.
    const length = new Date(year, month + 1, 0).getDate();
    const name = text('mobile.calendar.month', {
        month: text('mobile.calendar.monthNames').split(',')[first.getMonth()],
        year: first.getFullYear(),
    });
    useEffect(() => {
        if (isInView) {
            announce(name);
        }
    }, [isInView, name]);
    return (
        // Otherwise, screen readers and the Tab key would go through the days of two years to reach this month.
        <section className={styles.month} aria-label={name} inert={!isInView}>
            <h2>{name}</h2>
            <div className={styles.days}>
                {text('mobile.calendar.dayNamesShort')
                    .split(',')
                    .map(day => (
                        <small key={day}>{day}</small>
                    ))}
                {range(length).map(index => {
                    const day = new Date(year, month, index + 1);
                    // The first day sets the column and the others follow it: a month that starts
                    // on a Saturday begins in column 7. The translated day names must therefore
                    // start with Sunday.
                    return (
                        <button
                            key={index}
                            type="button"
                            aria-current={isSameDay(day, today) ? 'date' : undefined}
                            style={index ? undefined : {gridColumnStart: first.getDay() + 1}}
                            disabled={day.getTime() > today}
                            onClick={() => onPick(day, toText(day))}
                        >
                            {index + 1}
                        </button>
                    );
                })}
            </div>
        </section>
    );
});

interface Props {
    /** The day that was picked last. Today by default. */
    pickedDay?: Date;
    /** `text` is the day as "2025-01-31". */
    onPick: (day: Date, text: string) => void;
}

/**
 * A calendar to pick a day from two years before `pickedDay` up to today. It opens on the month of `pickedDay`, marks today
 * in the user's time zone, which the search uses, and scrolls sideways.
 */
export function Calendar({pickedDay, onPick}: Props) {
    const text = useText();
    const months = useRef<HTMLDivElement>(null);
    const [indexInView, setIndexInView] = useState(MONTHS_BACK);
    const timezone = useSelector(getCurrentUserTimezone);
    // This is midnight in UTC of the user's current date, so only its UTC fields are meaningful.
    const now = new Date(getDayNumber(useNow(60), timezone) * DAY_MS);
    const today = new Date(now.getUTCFullYear(), now.getUTCMonth(), now.getUTCDate());
    // Kept from the first render, so that a new `pickedDay` or a new date at midnight doesn't
    // shift the months while the user scrolls.
    const [day] = useState(pickedDay ?? today);
    // From November 2024 to February 2025, this is 12 + 1 - 10 = 3, so the last index is 27.
    const monthsAhead = (today.getFullYear() - day.getFullYear()) * 12 + today.getMonth() - day.getMonth();
    const lastIndex = MONTHS_BACK + monthsAhead;
    /** Where the calendar is scrolling after a press on a button. Further presses count from there. */
    const target = useRef<number>(undefined);
    const scrollByMonths = (count: number) => {
        const {scrollLeft = 0, clientWidth = 1} = months.current ?? {};
        // During a smooth scroll, `scrollLeft` lags behind, so a second quick press must count
        // from the target: from page 24, two presses on "previous" lead to 22.
        const index = (target.current ?? Math.round(scrollLeft / clientWidth)) + count;
        // A target outside the pages would never be reached, and so never cleared by `onScroll`.
        target.current = Math.min(lastIndex, Math.max(0, index));
        months.current?.scrollTo({left: target.current * clientWidth, behavior: 'smooth'});
    };
    // Runs before the browser paints, so the oldest month doesn't flash up first.
    useLayoutEffect(() => {
        months.current?.scrollTo({left: MONTHS_BACK * months.current.clientWidth, behavior: 'instant'});
    }, []);
    return (
        <div className={`${styles.calendar} on-raised`} data-testid="autocomplete.date_suggestion">
            <div className={styles.buttons}>
                <IconButton
                    data-repeatable
                    icon="chevron-left"
                    label={text('mobile.calendar.previous')}
                    onPress={() => scrollByMonths(-1)}
                />
                <IconButton
                    data-repeatable
                    icon="chevron-right"
                    label={text('mobile.calendar.next')}
                    onPress={() => scrollByMonths(1)}
                />
            </div>
            <div
                ref={months}
                className={styles.months}
                onPointerDown={() => {
                    // The user may drag the months elsewhere, so the next press has to count from
                    // the real position.
                    target.current = undefined;
                }}
                onScroll={({currentTarget: {scrollLeft, clientWidth}}) => {
                    const index = Math.round(scrollLeft / clientWidth);
                    setIndexInView(index);
                    // Pages that are passed on the way don't clear the target. Rounding clears it
                    // up to half a page early, but a press then computes the same index from
                    // `scrollLeft`.
                    if (index === target.current) {
                        target.current = undefined;
                    }
                }}
            >
                {range(lastIndex + 1).map(index => (
                    <Month
                        key={index}
                        year={day.getFullYear()}
                        month={day.getMonth() - MONTHS_BACK + index}
                        today={today.getTime()}
                        isInView={index === indexInView}
                        onPick={onPick}
                    />
                ))}
            </div>
        </div>
    );
}
