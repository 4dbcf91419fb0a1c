import type {DateTime} from 'luxon';
import {CustomStatusDuration, type CustomStatusDurationValue, durationValues} from '@/model/users/custom_status';
import type {UserCustomStatus} from '@/model/users/types';
import {getCurrentMomentForTimezone} from '@/utils/time';

const HALF_HOUR_MINUTES = 30;

/** Rounds a time up to the next full or half hour. Ignores seconds: 10:30:59 stays as it is. */
export function getRoundedTime(time: DateTime): DateTime {
    const excess = time.minute % HALF_HOUR_MINUTES;
    return excess === 0 ? time : time.plus({minutes: HALF_HOUR_MINUTES - excess}).startOf('minute');
}

/** The first full or half hour after the current minute. */
export const getNextHalfHour = (now: DateTime): DateTime => getRoundedTime(now.startOf('minute').plus({minutes: 1}));

const isDuration = (text: string): text is CustomStatusDurationValue => Object.hasOwn(durationValues, text);

/** Returns the duration of a status. One that only other apps offer counts as "Date and Time". */
export const getDuration = ({duration}: UserCustomStatus): CustomStatusDurationValue => {
    const text = duration || CustomStatusDuration.DONT_CLEAR;
    return isDuration(text) ? text : CustomStatusDuration.DATE_AND_TIME;
};

export const toUtcText = (time: DateTime): string => time.toUTC().toISO() ?? '';

const {DONT_CLEAR, THIRTY_MINUTES, ONE_HOUR, FOUR_HOURS, TODAY, THIS_WEEK, DATE_AND_TIME} = CustomStatusDuration;

/**
 * Returns when a status expires that is set now, or an empty text if it never does. Days end in the time zone of the
 * user, and weeks as usual for the locale: on Saturday in the USA, on Sunday in Germany. `selected` is the time for
 * "date_and_time". If it has passed, the next half hour replaces it.
 */
export function calculateExpiryTime(
    duration: CustomStatusDurationValue,
    selected: string,
    zone: string | undefined,
    locale: string,
): string {
    const now = getCurrentMomentForTimezone(zone);
    const after = (minutes: number) => toUtcText(now.plus({minutes}).startOf('minute'));
    const expiryTimes: Record<CustomStatusDurationValue, () => string> = {
        [DONT_CLEAR]: () => '',
        [THIRTY_MINUTES]: () => after(30),
        [ONE_HOUR]: () => after(60),
        [FOUR_HOURS]: () => after(240),
        [TODAY]: () => toUtcText(now.endOf('day')),
        [THIS_WEEK]: () => toUtcText(now.reconfigure({locale}).endOf('week', {useLocaleWeeks: true})),
        [DATE_AND_TIME]: () => (Date.parse(selected) > now.toMillis() ? selected : toUtcText(getNextHalfHour(now))),
    };
    return expiryTimes[duration]();
}
