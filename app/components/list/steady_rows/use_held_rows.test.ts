/*
 * Runs `useHeldRows` on fake time and follows the shown order through reorderings, a new row and a
 * click. No pointer moves, so only the calm period holds rows.
 */
import {useState} from 'react';
import {afterEach, expect, it, vi} from 'vitest';
import {runHook} from '../../../../test/support/run_hook';
import {openApp} from '../../../../test/support/test_app';
import {useHeldRows} from './use_held_rows';

afterEach(() => vi.useRealTimers());

it('leaves the user time to tap a row while messages keep changing the order', async () => {
    const app = await openApp('http://127.0.0.1:1');
    vi.useFakeTimers();
    let setRows: (rows: string[]) => void = () => undefined;
    const getHeld = runHook(app, () => {
        const [rows, set] = useState(['a', 'b', 'c']);
        setRows = set;
        // Without a list element, no drawer counts as closed, so reorderings start the calm
        // period.
        return useHeldRows(rows, rows, {current: null});
    });
    const getShown = () => getHeld().rows.join('');
    const show = async (rows: string) => {
        setRows([...rows]);
        await vi.advanceTimersByTimeAsync(100);
        return getShown();
    };
    await vi.advanceTimersByTimeAsync(100);
    expect(await show('bac')).toBe('bac');
    expect(await show('cba')).toBe('bac');
    expect(await show('acb')).toBe('bac');
    await vi.advanceTimersByTimeAsync(3000);
    // Showing `acb` starts another three seconds, which hold back the next `bac`.
    expect(getShown()).toBe('acb');
    expect(await show('bac')).toBe('acb');
    // The new `d` shows at once, but doesn't end the calm period.
    expect(await show('dbac')).toBe('dbac');
    expect(await show('abdc')).toBe('dbac');
    getHeld().handlers.onClick();
    expect(await show('badc')).toBe('badc');
});
