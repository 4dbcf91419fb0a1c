import {afterFrame} from '@platform/frames';
import {flushSync} from 'react-dom';

/** Called with whether a stretch is near the view, and with its last height when it no longer is. */
type Listener = (isNear: boolean, height?: number) => void;

/** Stretches within this distance from the view are rendered. */
const RENDER_DISTANCE_PX = 1500;

/** Notifies the stretches of a list when they come near the view and when they leave it. */
export class StretchWatcher {
    private readonly watched = new Map<Element, {key: number; listener: Listener}>();
    private observer?: IntersectionObserver;
    /** The elements near the view that are not rendered yet. */
    private readonly pending = new Set<Element>();
    private isWaiting = false;
    /** The last heights of stretches that are no longer rendered, by key. */
    readonly heights = new Map<number, number>();

    /** Returns a function that stops watching the element. */
    watch(element: Element, key: number, listener: Listener): () => void {
        this.observer ??= new IntersectionObserver(this.onMove, {
            root: element.closest('[data-scroller]'),
            rootMargin: `${RENDER_DISTANCE_PX}px 0px`,
        });
        this.watched.set(element, {key, listener});
        this.observer.observe(element);
        return () => {
            this.watched.delete(element);
            this.observer?.unobserve(element);
        };
    }

    draw(keys: readonly number[]): void {
        flushSync(() => {
            for (const {key, listener} of this.watched.values()) {
                if (keys.includes(key)) {
                    listener(true);
                }
            }
        });
    }

    /**
     * Renders empty stretches in view before the browser paints. Rendering one changes its height, which may bring
     * others into view, so this repeats until none is empty.
     */
    fill(scroller: Element): void {
        const view = scroller.getBoundingClientRect();
        const empty = [...this.watched].filter(([element]) => {
            const {top, bottom} = element.getBoundingClientRect();
            return !element.firstChild && top < view.bottom && bottom > view.top;
        });
        if (empty.length) {
            this.draw(empty.map(([, {key}]) => key));
            this.fill(scroller);
        }
    }

    private readonly onMove = (entries: IntersectionObserverEntry[]) => {
        for (const {target, isIntersecting, boundingClientRect} of entries) {
            this.pending.delete(target);
            const watched = this.watched.get(target);
            if (isIntersecting) {
                this.pending.add(target);
            } else if (watched) {
                this.heights.set(watched.key, boundingClientRect.height);
                watched.listener(false, boundingClientRect.height);
            }
        }
        if (this.pending.size && !this.isWaiting) {
            this.isWaiting = true;
            // Rendering waits until the current frame is painted, which keeps scrolling smooth.
            afterFrame(this.drawPending);
        }
    };

    private readonly drawPending = () => {
        this.isWaiting = false;
        for (const element of this.pending) {
            this.watched.get(element)?.listener(true);
        }
        this.pending.clear();
    };
}
