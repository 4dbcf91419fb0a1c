import {afterFrame} from '@platform/frames';
import {flushSync} from 'react-dom';

/** Takes whether a stretch of the list is to be drawn, and how high it was until now. */
type Tell = (isNear: boolean, height?: number) => void;

/** How far beyond the view the list is drawn. */
const REACH = 1500;

/** Tells the stretches of a list when they come near the view and when they are far from it. */
export class StretchWatcher {
    private readonly watched = new Map<Element, {key: number; tell: Tell}>();
    private observer?: IntersectionObserver;
    /** What has come near, and is yet to be drawn. */
    private readonly due = new Set<Element>();
    private isWaiting = false;
    /** How high stretches were when they were last left out, by their keys. */
    readonly heights = new Map<number, number>();

    /** Returns the way to stop. */
    watch(element: Element, key: number, tell: Tell): () => void {
        this.observer ??= new IntersectionObserver(this.onMove, {
            root: element.closest('[data-scroller]'),
            rootMargin: `${REACH}px 0px`,
        });
        this.watched.set(element, {key, tell});
        this.observer.observe(element);
        return () => {
            this.watched.delete(element);
            this.observer?.unobserve(element);
        };
    }

    draw(keys: readonly number[]): void {
        flushSync(() => {
            for (const {key, tell} of this.watched.values()) {
                if (keys.includes(key)) {
                    tell(true);
                }
            }
        });
    }

    /** Draws what is white in the view, before it is seen: how high rows are is known only once they are drawn. */
    fill(scroller: Element): void {
        const view = scroller.getBoundingClientRect();
        const white = [...this.watched].filter(([element]) => {
            const {top, bottom} = element.getBoundingClientRect();
            return !element.firstChild && top < view.bottom && bottom > view.top;
        });
        if (white.length) {
            this.draw(white.map(([, {key}]) => key));
            this.fill(scroller);
        }
    }

    private readonly onMove = (entries: IntersectionObserverEntry[]) => {
        for (const {target, isIntersecting, boundingClientRect} of entries) {
            this.due.delete(target);
            const watched = this.watched.get(target);
            if (isIntersecting) {
                this.due.add(target);
            } else if (watched) {
                this.heights.set(watched.key, boundingClientRect.height);
                watched.tell(false, boundingClientRect.height);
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
        for (const element of this.due) {
            this.watched.get(element)?.tell(true);
        }
        this.due.clear();
    };
}
