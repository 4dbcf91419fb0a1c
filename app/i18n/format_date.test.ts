/*
 * Formats one fixed moment, 9:05 UTC, with various patterns, languages and zones, and tries input
 * that is no date or zone.
 */
import {expect, it} from 'vitest';
import {formatDate} from './format_date';

const morning = Date.UTC(2023, 11, 5, 9, 5);
/**
 * The flag, a text, chooses between them: 18:05 in Tokyo, or 10:05 in Berlin's winter time.
 */
const zones = {automaticTimezone: 'Asia/Tokyo', manualTimezone: 'Europe/Berlin'};

it.each([
    ['ddd, MMM DD, YYYY', 'en', 'UTC', 'Tue, Dec 05, 2023'],
    ['ddd, MMM DD, YYYY', 'de', 'UTC', 'Di., 5. Dez. 2023'],
    ['LL', 'de', 'UTC', '5. Dezember 2023'],
    ['H:mm', 'en', 'UTC', '9:05'],
    ['H:mm', 'en', {...zones, useAutomaticTimezone: 'true'}, '18:05'],
    ['h:mm A', 'en', {...zones, useAutomaticTimezone: 'false'}, '10:05 AM'],
    ['h:mm A', 'de', 'UTC', '9:05 AM'],
    ['h:mm A', 'de', 'America/Anchorage', '12:05 AM'],
] as const)('%s in %s', (pattern, locale, zone, text) => {
    expect(formatDate(morning, pattern, locale, zone)).toBe(text);
});

it("returns an empty text for an invalid date, and uses the device's zone for an unknown one", () => {
    expect(formatDate('soon', 'LL', 'en')).toBe('');
    // At 9:05 UTC it is December 5 from UTC−9 to UTC+14, so the result is the same on devices in
    // all those zones.
    expect(formatDate(morning, 'LL', 'en', 'Nowhere/Land')).toBe('December 5, 2023');
});
