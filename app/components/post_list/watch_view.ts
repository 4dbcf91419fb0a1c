/** A row was seen when it stood in view for so long. */
const LEAST_TIME = 100;
/** How often the rows are looked at while the list moves. */
const PAUSE = 60;
/** How much of a row must be in view. */
const LEAST_SHARE = 0.01;
/** Older posts are wanted when so many views are left before the first one. */
const VIEWS_LEFT = 2;

interface Listener {
    /** The items of the rows in view, the oldest first, when they changed. */
    onView: (items: string[]) => void;
    /** The oldest end came near, or there are other posts there now. */
    onNearStart: () => void;
    getOldest: () => string | undefined;
}

export interface ViewWatch {
    /** For what neither moves the list nor changes its height, as one row that takes the place of another. */
    lookAgain: () => void;
    stop: () => void;
}

/** Follows what stands in the view of a list that stands upside down. */
export function watchView(scroller: HTMLElement, {onView, onNearStart, getOldest}: Listener): ViewWatch {
    let since = new Map<string, number>();
    let reported = '';
    let timer = 0;
    let nearest: string | undefined;

    const lookIn = (pause: number) => {
        timer ||= window.setTimeout(look, pause);
    };

    function look() {
        timer = 0;
        const now = performance.now();
        const view = scroller.getBoundingClientRect();
        const inView = new Map<string, number>();
        const shareInView = (element: Element) => {
            const {top, bottom, height} = element.getBoundingClientRect();
            return (Math.min(bottom, view.bottom) - Math.max(top, view.top)) / height;
        };
        for (const page of scroller.querySelectorAll('[data-page]')) {
            if (shareInView(page) > 0) {
                for (const row of page.children) {
                    const item = row.getAttribute('data-item') ?? '';
                    if (shareInView(row) > LEAST_SHARE) {
                        inView.set(item, since.get(item) ?? now);
                    }
                }
            }
        }
        since = inView;

        const seen = [...inView].filter(([, time]) => now - time >= LEAST_TIME).map(([item]) => item);
        if (seen.length < inView.size) {
            lookIn(LEAST_TIME);
        }
        if (seen.length && seen.join() !== reported) {
            reported = seen.join();
            onView(seen);
        }

        const {scrollHeight, clientHeight, scrollTop} = scroller;
        const isNearStart = scrollHeight - clientHeight + scrollTop < VIEWS_LEFT * clientHeight;
        const oldest = isNearStart ? getOldest() : undefined;
        if (oldest !== nearest) {
            nearest = oldest;
            if (oldest) {
                onNearStart();
            }
        }
    }

    const lookAgain = () => lookIn(PAUSE);
    const resize = new ResizeObserver(lookAgain);
    resize.observe(scroller);
    for (const content of scroller.children) {
        resize.observe(content);
    }
    scroller.addEventListener('scroll', lookAgain, {passive: true});
    return {
        lookAgain,
        stop() {
            window.clearTimeout(timer);
            resize.disconnect();
            scroller.removeEventListener('scroll', lookAgain);
        },
    };
}
