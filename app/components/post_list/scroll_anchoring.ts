import {containsPosts} from '@/model/posts/list_items';
import type {RowWatcher} from './row_watcher';

/** The lists in which `keepTopInPlace` moves the rows. */
const heldLists = new WeakSet<Element>();

/**
 * Keeps the visible rows of a reversed list in place while rows below them are added or change their height. Does
 * nothing in browsers with scroll anchoring, which Safari has since version 27. Returns a function that stops this.
 */
function anchorScrolling(list: HTMLElement): () => void {
    const content = list.firstElementChild;
    if (!content || CSS.supports('overflow-anchor', 'auto')) {
        return () => undefined;
    }
    /** The first visible post, and its distance from the end of the list, which scrolling doesn't change. */
    let anchor: {row: Element; distance: number; scrollTop: number} | undefined;
    const getDistance = (row: Element) => content.getBoundingClientRect().bottom - row.getBoundingClientRect().top;

    const update = () => {
        const {top, height} = list.getBoundingClientRect();
        // At its end, the list shows new posts at once. After a jump, the row is no longer visible.
        const isNear = anchor !== undefined && Math.abs(list.scrollTop - anchor.scrollTop) < height;
        if (anchor?.row.isConnected && list.scrollTop < 0 && isNear && !heldLists.has(list)) {
            const growth = getDistance(anchor.row) - anchor.distance;
            // If the list gets shorter at its start, the browser has moved it already.
            const isMoved = growth < 0 && list.clientHeight - list.scrollTop >= list.scrollHeight - 1;
            // Setting the position, even to the same value, can stop a scroll that is under way.
            if (Math.abs(growth) >= 1 && !isMoved) {
                list.scrollTop -= growth;
            }
        }
        // Separators may move when older posts load.
        const row = Array.from(list.querySelectorAll('[data-item]')).find(
            each => containsPosts(each.getAttribute('data-item') ?? '') && each.getBoundingClientRect().bottom > top,
        );
        anchor = row && {row, distance: getDistance(row), scrollTop: list.scrollTop};
    };
    const observer = new ResizeObserver(update);
    observer.observe(content);
    list.addEventListener('scroll', update, {passive: true});
    return () => {
        observer.disconnect();
        list.removeEventListener('scroll', update);
    };
}

/**
 * Keeps the visible rows of a reversed list in place in two cases where scroll anchoring doesn't. `header` is the element
 * above the rows. Returns a function that stops this.
 * - Near the start of the list, rows below them get lower, or the list gets higher because the on-screen keyboard closes:
 *   the browser first moves the list back to its new start.
 * - A bar appears or goes above the list: the browser moves the rows together with the upper edge of the list.
 */
function keepPlaceOnResize(list: HTMLElement, header: HTMLElement): () => void {
    /** How far the rows begin below the upper edge of the view. */
    const getOffset = () => header.getBoundingClientRect().bottom - list.getBoundingClientRect().top;
    const getStart = () => list.clientHeight - list.scrollHeight;
    /** Within the screen, which can be moving. */
    const getEdge = () =>
        list.getBoundingClientRect().top - (list.closest('[data-screen]')?.getBoundingClientRect().top ?? 0);
    let edge = getEdge();
    let width = list.offsetWidth;
    let [start, scrollTop, offset] = [0, 0, 0];
    const update = () => {
        [start, scrollTop, offset] = [getStart(), list.scrollTop, getOffset()];
    };
    const observer = new ResizeObserver(() => {
        // The rows above the view have another height now, too. `keepPlaceOnRotation` moves the list.
        if (list.offsetWidth !== width) {
            [width, edge] = [list.offsetWidth, getEdge()];
            update();
            return;
        }
        const isMovedToStart = scrollTop < getStart() && list.scrollTop < getStart() + 1;
        if (isMovedToStart && getOffset() - offset >= 1) {
            list.scrollTop += getOffset() - offset;
        }
        const shift = getEdge() - edge;
        edge += shift;
        // At its end, the list goes on showing the newest post.
        if (Math.abs(shift) >= 1 && Math.abs(getOffset() - offset) < 1 && list.scrollTop < 0) {
            list.scrollTop += shift;
        }
        update();
    });
    observer.observe(list);
    if (list.firstElementChild) {
        observer.observe(list.firstElementChild);
    }
    const onScroll = () => {
        // After a change of the height, the browser may have moved the list already.
        if (getStart() === start) {
            update();
        }
    };
    list.addEventListener('scroll', onScroll, {passive: true});
    return () => {
        observer.disconnect();
        list.removeEventListener('scroll', onScroll);
    };
}

/**
 * Keeps the rows in view when the list changes its width. Chromium's scroll anchoring can jump to the oldest post then,
 * and it doesn't work while long messages adapt to the new height of the window. Returns a function that stops this.
 */
function keepPlaceOnRotation(list: HTMLElement, rowWatcher: RowWatcher): () => void {
    // Unlike `clientWidth`, it stays the same when a scrollbar appears because more posts have loaded.
    let width = list.offsetWidth;
    const observer = new ResizeObserver(() => {
        if (list.offsetWidth === width) {
            return;
        }
        width = list.offsetWidth;
        const view = list.getBoundingClientRect();
        const rows = rowWatcher.getRows();
        const places = rows.map(row => row.getBoundingClientRect());
        const isInView = ({top, bottom}: DOMRect) => bottom > view.top && top < view.bottom;
        const firstInView = Array.from(list.querySelectorAll('[data-item]')).find(row =>
            isInView(row.getBoundingClientRect()),
        );
        // In a short channel, the rows can still be in view after the jump, below older ones.
        const isBelowOlder = places[0] && places[0].top > view.top && firstInView !== rows[0];
        if (places[0] && (isBelowOlder || !places.some(isInView))) {
            list.scrollTop += places[0].top - view.top;
        }
        // At its end, the list goes on showing the newest post.
        if (rows[0] && list.scrollTop < 0) {
            keepTopInPlace(rows[0]);
        }
    });
    observer.observe(list);
    return () => observer.disconnect();
}

/**
 * Keeps the visible rows of a reversed list in place where the browser doesn't do so. `header` is the element above the
 * rows. Returns a function that stops this.
 */
export function keepRowsInPlace(list: HTMLElement, header: HTMLElement, rowWatcher: RowWatcher): () => void {
    const stops = [anchorScrolling(list), keepPlaceOnResize(list, header), keepPlaceOnRotation(list, rowWatcher)];
    return () => {
        for (const stop of stops) {
            stop();
        }
    };
}

/** A little longer than the animation of expanding content. */
const EXPANSION_MS = 400;

/**
 * Keeps the top of content in place while it expands, until the user touches or scrolls the list. The browser's scroll
 * anchoring doesn't do so if that top is out of view, or if the list is at its newest end.
 */
export function keepTopInPlace(content: Element): void {
    const list = content.closest('[data-scroller]');
    if (!list) {
        return;
    }
    const getTop = () => content.getBoundingClientRect().top;
    const top = getTop();
    const start = performance.now();
    const end = new AbortController();
    const {signal} = end;
    signal.addEventListener('abort', () => heldLists.delete(list));
    heldLists.add(list);
    const step = () => {
        if (signal.aborted) {
            return;
        }
        const distance = getTop() - top;
        if (Math.abs(distance) >= 1) {
            list.scrollTop += distance;
        }
        // On a slow device, the animation starts late.
        if (performance.now() - start < EXPANSION_MS || content.parentElement?.getAnimations().length) {
            requestAnimationFrame(step);
        } else {
            // `anchorScrolling` would correct the growth in this frame again.
            requestAnimationFrame(() => end.abort());
        }
    };
    for (const type of ['pointerdown', 'wheel', 'keydown']) {
        list.addEventListener(type, () => end.abort(), {passive: true, signal});
    }
    step();
}
