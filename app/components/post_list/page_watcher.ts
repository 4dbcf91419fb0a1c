import {afterFrame} from '@platform/frames';
import {flushSync} from 'react-dom';

/** Takes whether the page is to be drawn, and how high it was until now. */
type Tell = (isNear: boolean, height?: number) => void;

/** How far beyond the view pages are drawn. */
const REACH = 1500;

/** Tells the pages of a list when they come near the view and when they are far from it. */
export class PageWatcher {
    private readonly pages = new Map<Element, {key: number; tell: Tell}>();
    private observer?: IntersectionObserver;
    /** What has come near, and is yet to be drawn. */
    private readonly due = new Set<Element>();
    private isWaiting = false;

    /** Returns the way to stop. */
    watch(element: Element, key: number, tell: Tell): () => void {
        this.observer ??= new IntersectionObserver(this.onMove, {
            root: element.closest('[data-scroller]'),
            rootMargin: `${REACH}px 0px`,
        });
        this.pages.set(element, {key, tell});
        this.observer.observe(element);
        return () => {
            this.pages.delete(element);
            this.observer?.unobserve(element);
        };
    }

    draw(keys: readonly number[]): void {
        for (const {key, tell} of this.pages.values()) {
            if (keys.includes(key)) {
                tell(true);
            }
        }
    }

    /** Draws what is white in the view, before it is seen: how high rows are is known only once they are drawn. */
    fill(scroller: Element): void {
        const view = scroller.getBoundingClientRect();
        const white = [...this.pages].filter(([page]) => {
            const {top, bottom} = page.getBoundingClientRect();
            return !page.firstChild && top < view.bottom && bottom > view.top;
        });
        if (white.length) {
            flushSync(() => {
                for (const [, {tell}] of white) {
                    tell(true);
                }
            });
            this.fill(scroller);
        }
    }

    private readonly onMove = (entries: IntersectionObserverEntry[]) => {
        for (const {target, isIntersecting, boundingClientRect} of entries) {
            this.due.delete(target);
            if (isIntersecting) {
                this.due.add(target);
            } else {
                this.pages.get(target)?.tell(false, boundingClientRect.height);
            }
        }
        if (this.due.size && !this.isWaiting) {
            this.isWaiting = true;
            // The frame that brought them near goes first.
            afterFrame(this.drawDue);
        }
    };

    private readonly drawDue = () => {
        this.isWaiting = false;
        for (const page of this.due) {
            this.pages.get(page)?.tell(true);
        }
        this.due.clear();
    };
}
