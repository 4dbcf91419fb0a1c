import {flushSync} from 'react-dom';

/** Called with whether a chunk is near the view, and with its last height when it no longer is. */
type Listener = (isNear: boolean, height?: number) => void;

/** Chunks within this distance from the view are rendered. */
const RENDER_DISTANCE_PX = 1500;

/**
 * Whether the chunk has the focus or an end of the selection. Without the focused row, the focus would move, and screen
 * readers would continue from there. Without an end of the selection, the user couldn't extend or copy it.
 */
function isInUse(chunk: Element): boolean {
    const {anchorNode = null, focusNode = null} = getSelection() ?? {};
    return [document.activeElement, anchorNode, focusNode].some(node => chunk.contains(node));
}

/**
 * Tells the chunks of a list to render while they are near the view of its scroller, marked by `data-scroller`. The
 * newest one always is: from the text box, screen readers and the Tab key go there.
 */
export class ChunkRenderer {
    private readonly observed = new Map<Element, {key: number; listener: Listener}>();
    private observer?: IntersectionObserver;
    /** The elements near the view that are not rendered yet. */
    private readonly pending = new Set<Element>();
    private isScheduled = false;
    /** The newest group of pages, and its newest page. */
    private newest: Element[] = [];
    /** The height of each chunk when it was last found far from the view, by key. */
    readonly heights = new Map<number, number>();

    /**
     * Calls the listener when the element comes near the view, and when it is far from it again. Returns a function
     * that ends this.
     */
    observe(element: Element, key: number, listener: Listener): () => void {
        this.observer ??= new IntersectionObserver(this.onIntersect, {
            root: element.closest('[data-scroller]'),
            rootMargin: `${RENDER_DISTANCE_PX}px 0px`,
        });
        this.observed.set(element, {key, listener});
        this.observer.observe(element);
        return () => {
            this.observed.delete(element);
            this.observer?.unobserve(element);
        };
    }

    /** Renders the chunks with these keys immediately, wherever they are. Skips chunks that are not mounted. */
    render(keys: readonly number[]): void {
        flushSync(() => {
            for (const {key, listener} of this.observed.values()) {
                if (keys.includes(key)) {
                    listener(true);
                }
            }
        });
    }

    /** Renders the empty chunks in view before the browser paints. */
    renderView(scroller: Element): void {
        const view = scroller.getBoundingClientRect();
        this.renderEmpty(element => {
            const {top, bottom} = element.getBoundingClientRect();
            return top < view.bottom && bottom > view.top;
        });
    }

    /** Renders the empty chunks in the selection before the browser copies it. They are emptied again after that. */
    renderSelection(): void {
        this.renderEmpty(element => getSelection()?.containsNode(element, true) === true);
        for (const element of this.observed.keys()) {
            this.observeAgain(element);
        }
    }

    /**
     * Renders the empty chunks that match. Rendering one changes its height, which may bring others into view, and adds the
     * pages of a group. So this repeats until none is empty.
     */
    private renderEmpty(matches: (element: Element) => boolean): void {
        const empty = [...this.observed].filter(([element]) => !element.firstChild && matches(element));
        if (empty.length) {
            this.render(empty.map(([, {key}]) => key));
            this.renderEmpty(matches);
        }
    }

    /** Makes the observer report the element again, so that it is emptied if it is far from the view. */
    private observeAgain(element: Element): void {
        this.observer?.unobserve(element);
        this.observer?.observe(element);
    }

    private updateNewest(scroller: Element): void {
        const group = scroller.firstElementChild?.lastElementChild;
        const newest = [group, group?.lastElementChild].filter(element => element != null);
        for (const element of this.newest.filter(former => this.observed.has(former) && !newest.includes(former))) {
            this.observeAgain(element);
        }
        this.newest = newest;
    }

    private readonly onIntersect = (entries: IntersectionObserverEntry[], {root}: IntersectionObserver) => {
        if (root instanceof Element) {
            this.updateNewest(root);
        }
        for (const {target, isIntersecting, boundingClientRect} of entries) {
            this.pending.delete(target);
            const observed = this.observed.get(target);
            if (isIntersecting || this.newest.includes(target)) {
                this.pending.add(target);
            } else if (observed && target.checkVisibility() && !isInUse(target)) {
                // Safari also reports the chunks of a covered screen. Without them, going back would show a blank list.
                this.heights.set(observed.key, boundingClientRect.height);
                observed.listener(false, boundingClientRect.height);
            }
        }
        if (this.pending.size && !this.isScheduled) {
            this.isScheduled = true;
            // Rendering waits until the current frame is painted, which keeps scrolling smooth. It is part of the next
            // frame: where Chromium measures a reversed list between two frames, a finger's scroll jumps by its growth.
            requestAnimationFrame(this.renderPending);
        }
    };

    private readonly renderPending = () => {
        this.isScheduled = false;
        for (const element of this.pending) {
            this.observed.get(element)?.listener(true);
        }
        this.pending.clear();
    };
}
