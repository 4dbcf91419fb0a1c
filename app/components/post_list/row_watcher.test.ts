/*
 * Drives `RowWatcher` with fake timers and a stubbed observer, so that the test itself decides
 * when an intersection is reported. Plain objects act as rows, and changing `top` scrolls the view
 * over them.
 */
import {afterEach, beforeEach, expect, it, vi} from 'vitest';
import {RowWatcher} from './row_watcher';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('never reports the older items without one that has just arrived below them', () => {
    let onIntersect: (entries: object[]) => void = () => undefined;
    vi.stubGlobal(
        'IntersectionObserver',
        class {
            observe = () => undefined;
            constructor(callback: typeof onIntersect) {
                onIntersect = callback;
            }
        },
    );
    vi.stubGlobal('Node', {DOCUMENT_POSITION_FOLLOWING: 4});
    let top = 0;
    // Two rows of 10 px fit into the view. At `top` 10, the first row ends exactly at the upper
    // edge, which no longer counts as in view.
    const view = {getBoundingClientRect: () => ({top, bottom: top + 20})};
    const rows = [0, 10, 20].map(y => ({
        y,
        getAttribute: () => `at ${y}`,
        getBoundingClientRect: () => ({top: y, bottom: y + 10}),
        closest: () => view,
        compareDocumentPosition: (other: {y: number}) => (other.y > y ? 4 : 2),
    }));
    const reports: string[][] = [];
    const watcher = new RowWatcher(items => reports.push(items));
    const watch = (row: object) => watcher.watch(row as HTMLLIElement);
    const enter = (...targets: object[]) =>
        onIntersect(targets.map(target => ({target, isIntersecting: true, time: performance.now()})));

    const [first, second, third] = rows as [object, object, object];
    watch(first);
    watch(second);
    enter(first, second);
    vi.advanceTimersByTime(200);

    watcher.scheduleReport();
    vi.advanceTimersByTime(90);
    // The list scrolls to the new row. The observer notices that only after the report was due.
    watch(third);
    top = 10;
    // The report comes due after 10 of these 20 ms, but returns early because the third row is
    // still unobserved.
    vi.advanceTimersByTime(20);
    watcher.scheduleReport();
    vi.advanceTimersByTime(90);
    enter(third);
    // The pending report runs after 10 ms. The third row already counts, as the second one above
    // it has been in view for over 100 ms.
    vi.advanceTimersByTime(200);
    expect(reports).toEqual([
        ['at 0', 'at 10'],
        ['at 10', 'at 20'],
    ]);
});
