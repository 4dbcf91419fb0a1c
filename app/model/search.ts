import {DAY_MS} from '@/utils/days';
import {getDayStart, getUtcOffsetForTimeZone} from './users/timezone';

export interface RecentSearch {
    terms: string;
    isOrSearch?: boolean;
}

export interface SearchParams {
    terms: string;
    is_or_search?: boolean;
    include_deleted_channels?: boolean;
    /** In seconds. Dates in the terms are in this time zone. */
    time_zone_offset?: number;
    page?: number;
    per_page?: number;
}

/** The latest search in a team. `isEnd` says that all results are loaded. */
export interface CurrentSearch {
    params: SearchParams;
    isEnd: boolean;
}

const SEARCHED_DATE = /(?<!\S)-?(?:on|before|after):\s*(\S+)/gi;

/**
 * Returns the UTC offset in minutes for a search: that at the start of the first date in the terms, because daylight
 * saving time may have begun or ended since. Without a date, it is the current one.
 */
export function getSearchUtcOffset(terms: string, timezone: string): number {
    const midnights = Array.from(terms.matchAll(SEARCHED_DATE), ([, date]) => Date.parse(`${date}T00:00Z`));
    const midnight = midnights.find(Number.isFinite);
    return getUtcOffsetForTimeZone(timezone, midnight && getDayStart(midnight / DAY_MS, timezone));
}
