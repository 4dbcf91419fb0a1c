/*
 * Checks which digits in a text `PHONE_NUMBER` matches.
 */
import {expect, it} from 'vitest';
import {PHONE_NUMBER} from './phone_numbers';

it.each([
    'ל-<030 1234567>, <(030) 123 45 67>.',
    '<+49 (0)30 123 45>, <+972541234567> 12:30',
    '<04-1234567>, <030 / 123 45 67> 12.1.',
    '<۰۲۱-۸۸۷۷۶۶۵۵> ۱۴:۳۰',
    '03-01-2027 01/02 - 05/02/2027 09:00-10:00',
    '08 09 10 11, 1,000.50, 12-500, 2027-001',
    '+5%, +20 ₪, 03 100, 01-2027',
])('finds the phone numbers in "%s"', expected => {
    // The input is `expected` without its angle brackets. Digits outside of them must stay
    // unmatched, such as dates and prices.
    expect(expected.replace(/[<>]/g, '').replace(PHONE_NUMBER, '<$1>')).toBe(expected);
});
