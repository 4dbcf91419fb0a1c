/** A row counts as viewed after it was in view for this time. */
const MIN_VIEW_MS = 100;
/** The part of a row that must be in view. */
const MIN_VISIBLE_SHARE = 0.01;
/** The list scrolls to a new post if it is at most this far from its newest end. */
export const FOLLOW_DISTANCE_PX = 60;

const byPosition = (a: Element, b: Element): number =>
    a.compareDocumentPosition(b) & Node.DOCUMENT_POSITION_FOLLOWING ? -1 : 1;

const getItem = (row: Element): string => row.getAttribute('data-item') ?? '';

/** Whether the row is in view now. When many posts arrive at once, the observer notices only later that it moved away. */
function isStillInView(row: Element): boolean {
    const {top, bottom} = row.getBoundingClientRect();
    const view = row.closest('[data-scroller]')?.getBoundingClientRect();
    return view !== undefined && bottom > view.top && top < view.bottom;
}

/**
 * Calls `onView` whenever other items are in view, or the list reaches or leaves its newest end. An item counts as in view
 * after 100 ms, or at once if it is below one that counts. While no item is in view, `onView` is not called.
 */
export class RowWatcher {
    /** The rows in view, with the time at which each came into view. */
    private readonly rows = new Map<Element, number>();
    /** New rows, of which the observer has not told yet whether they are in view. */
    private readonly unobserved = new Set<Element>();
    private observer?: IntersectionObserver;
    private timer?: ReturnType<typeof setTimeout>;
    private reported = '';

    constructor(private readonly onView: (items: string[], isAtEnd: boolean) => void) {}

    /**
     * Watches a row in the view of its scroller, which needs the attribute `data-scroller`. The row's attribute
     * `data-item` names its item. Returns a function that stops watching it.
     */
    readonly watch = (row: HTMLLIElement): (() => void) => {
        this.observer ??= new IntersectionObserver(this.onIntersect, {
            root: row.closest('[data-scroller]'),
            threshold: MIN_VISIBLE_SHARE,
        });
        this.observer.observe(row);
        this.unobserved.add(row);
        return () => {
            this.observer?.unobserve(row);
            this.unobserved.delete(row);
            this.rows.delete(row);
        };
    };

    /** Returns the rows that were in view when the last frame was painted, the oldest first. */
    getRows(): Element[] {
        return [...this.rows.keys()].sort(byPosition);
    }

    isInView(item: string): boolean {
        return [...this.rows.keys()].some(row => getItem(row) === item);
    }

    /** Call it when the user scrolls within a long row, or a row may show another item: the observer doesn't notice that. */
    scheduleReport(): void {
        this.timer ??= setTimeout(this.report, MIN_VIEW_MS);
    }

    cancelReport(): void {
        clearTimeout(this.timer);
        this.timer = undefined;
    }

    private readonly onIntersect = (entries: IntersectionObserverEntry[]): void => {
        for (const {target, isIntersecting, time} of entries) {
            this.unobserved.delete(target);
            if (!isIntersecting) {
                this.rows.delete(target);
            } else if (!this.rows.has(target)) {
                this.rows.set(target, time);
            }
        }
        this.scheduleReport();
    };

    private readonly report = (): void => {
        this.timer = undefined;
        if (this.unobserved.size) {
            // The observer schedules the next report.
            return;
        }
        const now = performance.now();
        const isViewed = (row: Element) => now - (this.rows.get(row) ?? now) >= MIN_VIEW_MS;
        const rows = this.getRows();
        if (!rows.every(isViewed)) {
            this.scheduleReport();
        }
        const oldest = rows.findIndex(isViewed);
        const items = oldest < 0 ? [] : rows.slice(oldest).filter(isStillInView).map(getItem);
        const isAtEnd = (rows[0]?.closest('[data-scroller]')?.scrollTop ?? 0) > -FOLLOW_DISTANCE_PX;
        const view = [isAtEnd, ...items].join();
        if (items.length && view !== this.reported) {
            this.reported = view;
            this.onView(items, isAtEnd);
        }
    };
}
