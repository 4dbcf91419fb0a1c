/** A row counts as viewed after it was in view for this time. */
const MIN_VIEW_MS = 100;
/** The part of a row that must be in view. */
const MIN_VISIBLE_SHARE = 0.01;

const byPosition = (a: Element, b: Element): number =>
    a.compareDocumentPosition(b) & Node.DOCUMENT_POSITION_FOLLOWING ? -1 : 1;

const getItem = (row: Element): string => row.getAttribute('data-item') ?? '';

/** Whether the row is in view now. When many posts arrive at once, the observer notices only later that it moved away. */
function isStillInView(row: Element): boolean {
    const {top, bottom} = row.getBoundingClientRect();
    const view = row.closest('[data-scroller]')?.getBoundingClientRect();
    return view !== undefined && bottom > view.top && top < view.bottom;
}

/** Reports which items have been in view for 100 ms, the oldest first, whenever they change. Reports no empty list. */
export class RowWatcher {
    /** The rows in view, with the time at which each came into view. */
    private readonly rows = new Map<Element, number>();
    private observer?: IntersectionObserver;
    private timer?: ReturnType<typeof setTimeout>;
    private reported = '';

    constructor(private readonly onView: (items: string[]) => void) {}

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
        return () => {
            this.observer?.unobserve(row);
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

    /** Call it when a row may show another item, which the observer doesn't notice. */
    scheduleReport(): void {
        this.timer ??= setTimeout(this.report, MIN_VIEW_MS);
    }

    cancelReport(): void {
        clearTimeout(this.timer);
        this.timer = undefined;
    }

    private readonly onIntersect = (entries: IntersectionObserverEntry[]): void => {
        for (const {target, isIntersecting, time} of entries) {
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
        const now = performance.now();
        const viewed = [...this.rows].filter(([, since]) => now - since >= MIN_VIEW_MS).map(([row]) => row);
        if (viewed.length < this.rows.size) {
            this.scheduleReport();
        }
        const items = viewed.filter(isStillInView).sort(byPosition).map(getItem);
        if (items.length && items.join() !== this.reported) {
            this.reported = items.join();
            this.onView(items);
        }
    };
}
