import {
    type ReactNode,
    type Ref,
    useEffect,
    useEffectEvent,
    useImperativeHandle,
    useLayoutEffect,
    useRef,
    useState,
} from 'react';
import {containsPosts} from '@/model/posts/list_items';
import {ListChapter} from './list_chapter';
import type {RowLook} from './list_row';
import {type Chapter, cutIntoChapters, cutIntoPages, type ListPage, PAGE_SIZE} from './pages';
import styles from './post_list.module.css';
import {RowWatcher} from './row_watcher';
import {anchorScrolling} from './scroll_anchoring';
import {StretchWatcher} from './stretch_watcher';

export interface ScrollerHandle {
    /** Scrolls an item to the upper edge. `onStopped` is called if the user scrolls before the list has arrived. */
    scrollToItem: (item: string, options?: {animated?: boolean; onStopped?: () => void}) => void;
    scrollToNewest: () => void;
}

interface Props {
    /** The oldest first. */
    items: readonly string[];
    /** Stands at the upper edge from the start. */
    openAt?: string;
    look: RowLook;
    /** Above the oldest item. */
    header: ReactNode;
    onView: (items: string[]) => void;
    onLoadMoreUp: () => void;
    ref: Ref<ScrollerHandle>;
}

/** So near to the newest post, the list follows what comes. */
const FOLLOWS = 60;
/** Older posts are wanted when so many views are left before the first one. */
const VIEWS_LEFT = 2;
/** The pages that a view needs at least. */
const PAGES_IN_VIEW = 2;

const reducesMotion = () => matchMedia('(prefers-reduced-motion: reduce)').matches;
/** A matter of taste. */
const SLIDE_MS = 300;

interface Cut {
    items: readonly string[];
    pages: ListPage[];
    chapters: Chapter[];
}

function cut(items: readonly string[], previous?: Cut): Cut {
    const pages = cutIntoPages(items, previous?.pages);
    return {items, pages, chapters: cutIntoChapters(pages, previous?.chapters)};
}

/** The same pages and chapters as long as the items are the same. */
function usePages(items: readonly string[]) {
    const [known, setKnown] = useState(() => cut(items));
    if (known.items === items) {
        return known;
    }
    const next = cut(items, known);
    setKnown(next);
    return next;
}

/**
 * Rows in a scroller that stands upside down: the browser keeps the place while posts come at both ends and rows grow.
 * Nothing here moves the list but what is asked for.
 */
export function PostScroller({items, openAt, look, header, onView, onLoadMoreUp, ref}: Props) {
    const scroller = useRef<HTMLElement>(null);
    const start = useRef<HTMLDivElement>(null);
    const view = useEffectEvent(onView);
    const [watcher] = useState(() => new StretchWatcher());
    const [rows] = useState(() => new RowWatcher(items => view(items)));
    const {pages, chapters} = usePages(items);
    /** The pages that are needed to see an item, or the newest ones. */
    const around = (item?: string): number[] => {
        const index = item ? pages.findIndex(page => page.items.includes(item)) : -1;
        const first = index < 0 ? Math.max(0, pages.length - PAGES_IN_VIEW) : index;
        return pages.slice(first, first + PAGES_IN_VIEW).map(({key}) => key);
    };
    const draw = (item?: string) => {
        const keys = around(item);
        watcher.draw(chapters.filter(chapter => chapter.items.some(({key}) => keys.includes(key))).map(({key}) => key));
        watcher.draw(keys);
    };
    const [isDrawnFirst] = useState(() => {
        const first = around(openAt);
        return ({key, items: ofPage}: ListPage) =>
            first.includes(key) || ofPage.length < PAGE_SIZE || (openAt !== undefined && ofPage.includes(openAt));
    });
    // Within an effect, nothing more can be drawn.
    useLayoutEffect(() => queueMicrotask(() => scroller.current && watcher.fill(scroller.current)), [watcher]);

    useEffect(() => (scroller.current ? anchorScrolling(scroller.current) : undefined), []);

    /** How far the list is from its newest end, before what comes next moves it. */
    const distance = useRef(0);
    const newest = items.at(-1);
    const followed = useRef(newest);
    useLayoutEffect(() => {
        if (newest !== followed.current && distance.current > 0 && distance.current < FOLLOWS) {
            scroller.current?.scrollTo(0, 0);
        }
        followed.current = newest;
    }, [newest]);

    const findRow = (item: string) => scroller.current?.querySelector(`[data-item="${CSS.escape(item)}"]`);

    /** The scroll position that has the item at the upper edge, or the newest end without an item. */
    const positionOf = (list: HTMLElement, item?: string): number => {
        if (!item) {
            return 0;
        }
        if (!findRow(item)) {
            draw(item);
        }
        const {top, height} = list.getBoundingClientRect();
        // In a card that is still growing, all is nearer than it will be.
        const scale = height / list.offsetHeight || 1;
        const offset = (findRow(item)?.getBoundingClientRect().top ?? top) - top;
        // The browser would go a fraction beyond the newest end, and then no longer keep to it.
        return Math.min(0, list.scrollTop + offset / scale);
    };

    const frame = useRef(0);
    /**
     * Jumps to within one view of an item and scrolls the rest. Each frame measures the position again: posts may load
     * meanwhile, which makes the browser's own smooth scrolling miss it.
     */
    const slide = (item?: string, onEnd?: () => void) => {
        const list = scroller.current;
        if (!list) {
            return;
        }
        cancelAnimationFrame(frame.current);
        const way = reducesMotion() ? 0 : positionOf(list, item) - list.scrollTop;
        const rest = Math.min(list.clientHeight, Math.max(-list.clientHeight, way));
        const start = performance.now();
        const step = (now: number) => {
            // The first frame may have begun before the start.
            const share = Math.min(1, Math.max(0, now - start) / SLIDE_MS);
            list.scrollTop = positionOf(list, item) - rest * (1 - share) ** 3;
            if (share < 1) {
                frame.current = requestAnimationFrame(step);
            } else {
                onEnd?.();
            }
        };
        step(start);
    };

    /** Where the list goes. An item without posts above it moves up when older ones load, and the list follows it. */
    const target = useRef<{item: string; onStopped?: () => void}>(null);
    const goToTarget = useEffectEvent(() => {
        const item = target.current?.item;
        if (item) {
            const isInPlace = items.slice(0, items.indexOf(item)).some(containsPosts);
            slide(item, () => {
                if (isInPlace) {
                    target.current = null;
                }
            });
        }
    });
    const oldest = items[0];
    // biome-ignore lint/correctness/useExhaustiveDependencies: only older posts move the target.
    useLayoutEffect(() => queueMicrotask(() => goToTarget()), [oldest]);

    const oldestPost = items.find(containsPosts);
    const drawPageBefore = useEffectEvent((post = '') => {
        if (rows.isInView(post)) {
            draw(items[items.indexOf(post) - 1]);
        }
    });
    // While the user waits at the upper end, older posts are drawn as soon as they are loaded. The list would show an empty
    // page first, and Firefox would scroll when its height changes.
    useLayoutEffect(() => () => queueMicrotask(() => drawPageBefore(oldestPost)), [oldestPost]);

    const stop = useEffectEvent(() => {
        cancelAnimationFrame(frame.current);
        target.current?.onStopped?.();
        target.current = null;
    });
    useEffect(() => {
        for (const event of ['pointerdown', 'wheel', 'keydown']) {
            scroller.current?.addEventListener(event, () => stop(), {passive: true});
        }
        return () => cancelAnimationFrame(frame.current);
    }, []);

    useImperativeHandle(ref, () => ({
        scrollToItem(item, {animated = false, onStopped} = {}) {
            if (animated) {
                target.current = {item, onStopped};
                goToTarget();
            } else if (scroller.current) {
                scroller.current.scrollTop = positionOf(scroller.current, item);
            }
        },
        scrollToNewest() {
            target.current = null;
            draw();
            slide();
        },
    }));

    // biome-ignore lint/correctness/useExhaustiveDependencies: other items are a reason to look again.
    useEffect(() => rows.lookAgain(), [rows, items]);
    useEffect(() => () => rows.stop(), [rows]);

    const loadMore = useEffectEvent(onLoadMoreUp);
    // biome-ignore lint/correctness/useExhaustiveDependencies: the way to an older post is looked at anew.
    useEffect(() => {
        const observer = new IntersectionObserver(entries => entries.at(-1)?.isIntersecting && loadMore(), {
            root: scroller.current,
            rootMargin: `${100 * VIEWS_LEFT}% 0px`,
        });
        if (start.current) {
            observer.observe(start.current);
        }
        return () => observer.disconnect();
    }, [oldest]);

    return (
        <main
            ref={scroller}
            className={styles.scroller}
            tabIndex={-1}
            data-pane
            data-scroller
            onScroll={({currentTarget}) => {
                distance.current = -currentTarget.scrollTop;
            }}
        >
            <div>
                <div ref={start} className={styles.header}>
                    {header}
                </div>
                {chapters.map((chapter, index) => (
                    <ListChapter
                        key={chapter.key}
                        chapter={chapter}
                        previousItem={chapters[index - 1]?.items.at(-1)?.items.findLast(containsPosts)}
                        isDrawnFirst={isDrawnFirst}
                        watcher={watcher}
                        watchRow={rows.watch}
                        look={look}
                    />
                ))}
            </div>
        </main>
    );
}
