import {type Ref, type RefObject, useEffect, useEffectEvent, useImperativeHandle, useLayoutEffect, useRef} from 'react';
import {containsPosts} from '@/model/posts/list_items';

export interface ScrollerHandle {
    /**
     * Scrolls an item to the upper edge. An `animated` scroll to the oldest item goes on when older posts load.
     * `onStopped` is called if the user interrupts it. With `movesFocus`, the focus is in the item at the end.
     */
    scrollToItem: (item: string, options?: {animated?: boolean; movesFocus?: boolean; onStopped?: () => void}) => void;
    scrollToNewest: () => void;
}

interface Options {
    scroller: RefObject<HTMLElement | null>;
    /** The oldest first. */
    items: readonly string[];
    /** Renders the rows around an item, or the newest ones. */
    renderPagesFrom: (item?: string) => void;
}

/** A matter of taste. */
const SCROLL_MS = 300;

const prefersReducedMotion = () => matchMedia('(prefers-reduced-motion: reduce)').matches;

const findRow = (list: HTMLElement, item: string) => list.querySelector(`[data-item="${CSS.escape(item)}"]`);

export const focusRow = (list: HTMLElement | null, item: string): void =>
    (list && findRow(list, item))?.querySelector<HTMLElement>('[tabindex]')?.focus({preventScroll: true});

/** Lets `ref` scroll the list to an item or to its newest end, until the user touches or scrolls the list. */
export function useScrollerHandle(ref: Ref<ScrollerHandle>, {scroller, items, renderPagesFrom}: Options): void {
    /** Returns the scroll position with the item at the upper edge, or that of the newest end without an item. */
    const getPosition = (list: HTMLElement, item?: string): number => {
        if (!item) {
            return 0;
        }
        if (!findRow(list, item)) {
            renderPagesFrom(item);
        }
        const {top, height} = list.getBoundingClientRect();
        // While a sheet with the list opens, it is scaled down, and so are all distances.
        const scale = height / list.offsetHeight || 1;
        const offset = (findRow(list, item)?.getBoundingClientRect().top ?? top) - top;
        // A position above 0 would be a fraction beyond the newest end, where the browser no longer follows new posts.
        return Math.min(0, list.scrollTop + offset / scale);
    };

    const animationFrame = useRef(0);
    /**
     * Jumps to within one screen of an item and scrolls the rest smoothly. Each frame measures the position again,
     * because posts that load meanwhile change it. The browser's own smooth scrolling would miss the item.
     */
    const scrollSmoothly = (item?: string, onEnd?: () => void) => {
        const list = scroller.current;
        if (!list) {
            return;
        }
        cancelAnimationFrame(animationFrame.current);
        const fullDistance = prefersReducedMotion() ? 0 : getPosition(list, item) - list.scrollTop;
        const smoothDistance = Math.min(list.clientHeight, Math.max(-list.clientHeight, fullDistance));
        const start = performance.now();
        const step = (now: number) => {
            // The time of the first frame may be before the start.
            const progress = Math.min(1, Math.max(0, now - start) / SCROLL_MS);
            list.scrollTop = getPosition(list, item) - smoothDistance * (1 - progress) ** 3;
            if (progress < 1) {
                animationFrame.current = requestAnimationFrame(step);
            } else {
                onEnd?.();
            }
        };
        step(start);
    };

    /** The item that the list scrolls to. The oldest one moves up when older posts load, and the list follows it. */
    const target = useRef<{item: string; movesFocus?: boolean; onStopped?: () => void}>(null);
    const scrollToTarget = useEffectEvent(() => {
        const item = target.current?.item;
        if (item) {
            const hasOlderPosts = items.slice(0, items.indexOf(item)).some(containsPosts);
            scrollSmoothly(item, () => {
                if (target.current?.movesFocus) {
                    focusRow(scroller.current, item);
                }
                if (hasOlderPosts) {
                    target.current = null;
                }
            });
        }
    });
    const oldest = items[0];
    // biome-ignore lint/correctness/useExhaustiveDependencies: only older posts move the target.
    useLayoutEffect(() => queueMicrotask(() => scrollToTarget()), [oldest]);

    const stopScrolling = useEffectEvent(() => {
        cancelAnimationFrame(animationFrame.current);
        target.current?.onStopped?.();
        target.current = null;
    });
    useEffect(() => {
        // A finger that was on the list before the scroll started only sends "touchmove".
        for (const event of ['pointerdown', 'touchmove', 'wheel', 'keydown']) {
            scroller.current?.addEventListener(event, () => stopScrolling(), {passive: true});
        }
        return () => cancelAnimationFrame(animationFrame.current);
    }, [scroller]);

    useImperativeHandle(ref, () => ({
        scrollToItem(item, {animated = false, movesFocus, onStopped} = {}) {
            if (animated) {
                target.current = {item, movesFocus, onStopped};
                scrollToTarget();
            } else if (scroller.current) {
                scroller.current.scrollTop = getPosition(scroller.current, item);
            }
        },
        scrollToNewest() {
            target.current = null;
            renderPagesFrom();
            scrollSmoothly();
        },
    }));
}
