import {afterFrame} from '@platform/frames';
import {
    type ReactNode,
    type Ref,
    type RefObject,
    useEffect,
    useEffectEvent,
    useLayoutEffect,
    useRef,
    useState,
} from 'react';
import {containsPosts} from '@/model/posts/list_items';
import {takeLostFocus} from '@/navigation/host/focus';
import {ChunkRenderer} from './chunk_renderer';
import type {RowOptions} from './list_row';
import {type ListPage, PAGE_SIZE} from './pages';
import styles from './post_list.module.css';
import {PostListPageGroup} from './post_list_page_group';
import {FOLLOW_DISTANCE_PX, RowWatcher} from './row_watcher';
import {keepRowsInPlace} from './scroll_anchoring';
import {usePages} from './use_pages';
import {focusRow, type ScrollerHandle, useScrollerHandle} from './use_scroller_handle';
import {scrollWithWheel} from './wheel_scrolling';

interface Props {
    /** The oldest first. */
    items: readonly string[];
    /** The oldest post that is loaded, also if the list hides it. */
    oldestPostId?: string;
    /**
     * An item such as a linked post, which is rendered first and gets the focus. The caller has to scroll to it. By
     * default, the newest items are rendered first.
     */
    openAt?: string;
    rowOptions: RowOptions;
    /** Shown above the oldest item. */
    header: ReactNode;
    /**
     * Called with the items in view, the oldest first, and whether the list is at its newest end, when that changes. Near
     * the end, it counts as there, as it follows new posts.
     */
    onView: (items: string[], isAtEnd: boolean) => void;
    onLoadMoreUp: () => void;
    ref: Ref<ScrollerHandle>;
}

/** Older posts load when the oldest one is at most this many screens away. */
const PRELOAD_SCREENS = 2;
/** The number of pages to render first. If they don't fill the view, more are rendered before it is painted. */
const INITIAL_PAGES = 2;

type ElementRef = RefObject<HTMLElement | null>;

/** Renders the pages near the view. `openAt` is the item to render first. */
function useRenderedPages(items: readonly string[], openAt?: string) {
    const [renderer] = useState(() => new ChunkRenderer());
    const {pages, groups} = usePages(items);

    /** Returns the keys of the page with the item and the one below it, or of the newest pages. */
    const getPagesFrom = (item?: string): number[] => {
        const index = item ? pages.findIndex(page => page.items.includes(item)) : -1;
        const first = index < 0 ? Math.max(0, pages.length - INITIAL_PAGES) : index;
        return pages.slice(first, first + INITIAL_PAGES).map(({key}) => key);
    };
    const renderPagesFrom = (item?: string) => {
        const keys = getPagesFrom(item);
        // The pages of a group exist only after the group was rendered.
        renderer.render(groups.filter(group => group.items.some(({key}) => keys.includes(key))).map(({key}) => key));
        renderer.render(keys);
    };
    const [isInitialPage] = useState(() => {
        const initial = getPagesFrom(openAt);
        return ({key, items: pageItems}: ListPage) =>
            initial.includes(key) ||
            pageItems.length < PAGE_SIZE ||
            (openAt !== undefined && pageItems.includes(openAt));
    });
    return {renderer, groups, renderPagesFrom, isInitialPage};
}

/** Calls `onView` when the user scrolls, or the items change. */
function useRowWatcher(items: readonly string[], onView: Props['onView']): RowWatcher {
    const reportView = useEffectEvent(onView);
    const [rowWatcher] = useState(() => new RowWatcher((inView, isAtEnd) => reportView(inView, isAtEnd)));
    // biome-ignore lint/correctness/useExhaustiveDependencies: a row in view may show another item.
    useEffect(() => rowWatcher.scheduleReport(), [rowWatcher, items]);
    useEffect(() => () => rowWatcher.cancelReport(), [rowWatcher]);
    return rowWatcher;
}

/**
 * Scrolls to new posts if the list is near its newest end. At the end itself, the browser does so. Returns the event
 * handlers that the scroller needs for this.
 */
function useNewestFollowed(
    scroller: ElementRef,
    items: readonly string[],
    renderer: ChunkRenderer,
    rowWatcher: RowWatcher,
) {
    /** The distance from the newest end at the last scroll event, so before a new post changes it. */
    const distance = useRef(0);
    const newest = items.at(-1);
    const lastNewest = useRef<string>(undefined);
    const renderView = useEffectEvent(() => {
        // If many new posts arrive at once, the pages in view are not rendered yet.
        if (!items.slice(-PAGE_SIZE).includes(lastNewest.current ?? '')) {
            // An effect can't render synchronously, but a microtask after it can.
            queueMicrotask(() => scroller.current && renderer.renderView(scroller.current));
        }
    });
    useLayoutEffect(() => {
        renderView();
        if (newest !== lastNewest.current && distance.current !== 0 && distance.current < FOLLOW_DISTANCE_PX) {
            scroller.current?.scrollTo(0, 0);
        }
        lastNewest.current = newest;
    }, [scroller, newest]);
    return {
        onScroll({currentTarget}: {currentTarget: Element}) {
            distance.current = -currentTarget.scrollTop;
            rowWatcher.scheduleReport();
        },
        onScrollEnd({currentTarget}: {currentTarget: Element}) {
            // If rows have fractional heights, the user can scroll to 1, where the browser doesn't follow new posts.
            if (currentTarget.scrollTop > 0) {
                currentTarget.scrollTop = 0;
            }
        },
    };
}

/** Moves the focus to the item at which the list opens, or to the list if the focus was lost. */
function useInitialFocus(scroller: ElementRef, openAt?: string): void {
    const focusFirstItem = useEffectEvent(() => {
        if (openAt) {
            focusRow(scroller.current, openAt);
        }
    });
    useEffect(() => focusFirstItem(), []);
    // A pressed link to another channel is removed with its message.
    useEffect(() => afterFrame(() => takeLostFocus(scroller.current)), [scroller]);
}

/** Calls `onLoadMoreUp` when the header is near the view, and again after each change of the oldest post. */
function useOlderPostsLoaded(scroller: ElementRef, header: ElementRef, {oldestPostId, onLoadMoreUp}: Props): void {
    const loadMore = useEffectEvent(onLoadMoreUp);
    // biome-ignore lint/correctness/useExhaustiveDependencies: a new observer reports even if the header is still near.
    useEffect(() => {
        const observer = new IntersectionObserver(entries => entries.at(-1)?.isIntersecting && loadMore(), {
            root: scroller.current,
            rootMargin: `${100 * PRELOAD_SCREENS}% 0px`,
        });
        if (header.current) {
            observer.observe(header.current);
        }
        return () => observer.disconnect();
    }, [scroller, header, oldestPostId]);
}

/**
 * Scrolls the rows of a list, and calls `onLoadMoreUp` when the oldest one is near. The scroller is reversed (see the
 * style sheet), so the browser itself keeps the visible rows in place when posts are added at either end and when rows
 * change their height.
 */
export function PostScroller(props: Props) {
    const {items, openAt, rowOptions, header, onView, ref} = props;
    const scroller = useRef<HTMLElement>(null);
    const headerBox = useRef<HTMLDivElement>(null);
    const {renderer, groups, renderPagesFrom, isInitialPage} = useRenderedPages(items, openAt);
    const rowWatcher = useRowWatcher(items, onView);
    useEffect(
        () =>
            scroller.current && headerBox.current
                ? keepRowsInPlace(scroller.current, headerBox.current, rowWatcher)
                : undefined,
        [rowWatcher],
    );
    useEffect(() => (scroller.current ? scrollWithWheel(scroller.current) : undefined), []);
    const scrollHandlers = useNewestFollowed(scroller, items, renderer, rowWatcher);
    useInitialFocus(scroller, openAt);
    useScrollerHandle(ref, {scroller, items, renderPagesFrom});

    const oldestPost = items.find(containsPosts);
    const renderPageBefore = useEffectEvent((post = '') => {
        if (rowWatcher.isInView(post)) {
            renderPagesFrom(items[items.indexOf(post) - 1]);
        }
    });
    // While the user waits at the upper end, older posts are rendered as soon as they are loaded. Otherwise the list
    // would show an empty page first, and Firefox would scroll when the height of that page changes.
    useLayoutEffect(() => () => queueMicrotask(() => renderPageBefore(oldestPost)), [oldestPost]);
    useOlderPostsLoaded(scroller, headerBox, props);

    return (
        <main
            ref={scroller}
            className={styles.scroller}
            tabIndex={-1}
            data-pane
            data-scroller
            onCopy={() => renderer.renderSelection()}
            {...scrollHandlers}
        >
            <div>
                <div ref={headerBox} className={styles.header}>
                    {header}
                </div>
                {groups.map((group, index) => (
                    <PostListPageGroup
                        key={group.key}
                        group={group}
                        previousItem={groups[index - 1]?.items.at(-1)?.items.findLast(containsPosts)}
                        isInitialPage={isInitialPage}
                        renderer={renderer}
                        watchRow={rowWatcher.watch}
                        rowOptions={rowOptions}
                    />
                ))}
            </div>
        </main>
    );
}
