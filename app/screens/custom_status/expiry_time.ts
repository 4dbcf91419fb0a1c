import type {DateTime} from 'luxon';
import {CustomStatusDuration, type CustomStatusDurationValue} from '@/model/users/custom_status';
import {getCurrentMomentForTimezone} from '@/utils/time';

const HALF_HOUR = 30;

/** The next full or half hour; the time itself when it stands on one. */
export function getRoundedTime(time: DateTime): DateTime {
    const over = time.minute % HALF_HOUR;
    return over === 0 ? time : time.plus({minutes: HALF_HOUR - over}).startOf('minute');
}

/** The next one that is still to come, at least a moment away. */
const nextHalfHour = (now: DateTime): DateTime => getRoundedTime(now.startOf('minute').plus({minutes: 1}));

export const toUtcText = (time: DateTime): string => time.toUTC().toISO() ?? '';

const {DONT_CLEAR, THIRTY_MINUTES, ONE_HOUR, FOUR_HOURS, TODAY, THIS_WEEK, DATE_AND_TIME} = CustomStatusDuration;

/**
 * When a status set now ends; empty for one that stays. Days and weeks are those of the user's zone and language. A
 * chosen time that has passed meanwhile gives way to the next half hour.
 */
export function calculateExpiryTime(
    duration: CustomStatusDurationValue,
    chosen: string,
    zone: string | undefined,
    locale: string,
): string {
    const now = getCurrentMomentForTimezone(zone);
    const after = (minutes: number) => toUtcText(now.plus({minutes}).startOf('minute'));
    const ends: Record<CustomStatusDurationValue, () => string> = {
        [DONT_CLEAR]: () => '',
        [THIRTY_MINUTES]: () => after(30),
        [ONE_HOUR]: () => after(60),
        [FOUR_HOURS]: () => after(240),
        [TODAY]: () => toUtcText(now.endOf('day')),
        [THIS_WEEK]: () => toUtcText(now.reconfigure({locale}).endOf('week', {useLocaleWeeks: true})),
        [DATE_AND_TIME]: () => (Date.parse(chosen) > now.toMillis() ? chosen : toUtcText(nextHalfHour(now))),
    };
    return ends[duration]();
}
