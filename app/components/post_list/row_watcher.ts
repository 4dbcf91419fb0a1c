/** A row was seen when it stood in view for so long. */
const LEAST_TIME = 100;
/** How much of a row must be in view. */
const LEAST_SHARE = 0.01;

const byPlace = (a: Element, b: Element): number =>
    a.compareDocumentPosition(b) & Node.DOCUMENT_POSITION_FOLLOWING ? -1 : 1;

/** Follows which rows of a list stand in its view, and tells their items, the oldest first, whenever others are seen. */
export class RowWatcher {
    /** The rows in view, and since when they are. */
    private readonly rows = new Map<Element, number>();
    private observer?: IntersectionObserver;
    private timer?: ReturnType<typeof setTimeout>;
    private reported = '';

    constructor(private readonly onView: (items: string[]) => void) {}

    /** Returns the way to stop. */
    readonly watch = (row: HTMLLIElement): (() => void) => {
        this.observer ??= new IntersectionObserver(this.onMove, {
            root: row.closest('[data-scroller]'),
            threshold: LEAST_SHARE,
        });
        this.observer.observe(row);
        return () => {
            this.observer?.unobserve(row);
            this.rows.delete(row);
        };
    };

    /** For what moves no row, as another item in the place of one. */
    lookAgain(): void {
        this.timer ??= setTimeout(this.look, LEAST_TIME);
    }

    stop(): void {
        clearTimeout(this.timer);
        this.timer = undefined;
    }

    private readonly onMove = (entries: IntersectionObserverEntry[]): void => {
        for (const {target, isIntersecting, time} of entries) {
            if (!isIntersecting) {
                this.rows.delete(target);
            } else if (!this.rows.has(target)) {
                this.rows.set(target, time);
            }
        }
        this.lookAgain();
    };

    private readonly look = (): void => {
        this.timer = undefined;
        const now = performance.now();
        const seen = [...this.rows].filter(([, since]) => now - since >= LEAST_TIME).map(([row]) => row);
        if (seen.length < this.rows.size) {
            this.lookAgain();
        }
        const items = seen.sort(byPlace).map(row => row.getAttribute('data-item') ?? '');
        if (items.length && items.join() !== this.reported) {
            this.reported = items.join();
            this.onView(items);
        }
    };
}
