/*
 * Checks that looking for closed shares works where the browser offers neither `caches` nor
 * `navigator.locks`.
 */
import {expect, it, vi} from 'vitest';
import {findClosedShares} from './shared_content';

it('finds no shares on a page that was opened without https', async () => {
    vi.stubGlobal('caches', undefined);
    vi.stubGlobal('navigator', {});
    expect(await findClosedShares('ada')).toEqual([]);
});
