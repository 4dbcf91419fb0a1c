/*
 * Formats 9:05 UTC under two values of `TZ` in one process, where the formatter cached for Tokyo
 * must not serve New York.
 */
import {expect, it, onTestFinished, vi} from 'vitest';
import {formatDate} from './format_date';

it('times follow the device to another zone', () => {
    onTestFinished(() => void vi.unstubAllEnvs());
    const times = ['Asia/Tokyo', 'America/New_York'].map(zone => {
        vi.stubEnv('TZ', zone);
        return formatDate(Date.UTC(2023, 11, 5, 9, 5), 'H:mm', 'en');
    });
    expect(times).toEqual(['18:05', '4:05']);
});
