import {type ReactNode, useEffect, useLayoutEffect, useMemo, useRef, useState} from 'react';
import {resetUnreadMessageCount} from '@/actions/channels/channel_view';
import type {ListPlace} from '@/actions/channels/mark_channel_read';
import {closePermalink} from '@/actions/links/permalink';
import {type Load, startLoad} from '@/actions/loads';
import {newestChannelPosts} from '@/actions/posts/loading/load_channel_posts';
import {threadPosts} from '@/actions/posts/loading/load_posts';
import {PullToRefresh} from '@/components/list/pull_to_refresh';
import {useRefresh} from '@/hooks/use_refresh';
import {AppEventEmitter, reportVisiblePosts} from '@/model/events';
import {PostListLocations} from '@/model/posts/constants';
import {findNewMessagesLine, messageCount, START_OF_NEW_MESSAGES} from '@/model/posts/list_items';
import {PERF_MARKERS, PerfMarkerRecorder} from '@/performance_markers';
import {useSelector, useStore} from '@/store/react';
import {makePreparePostIdsForPostList} from '@/store/selectors/posts/post_list';
import {emptyFunction} from '@/utils/empty_function';
import type {RowOptions} from './list_row';
import {MoreMessagesButton} from './more_messages_button';
import {PostAnnouncer} from './post_announcer';
import styles from './post_list.module.css';
import {PostScroller} from './post_scroller';
import type {ScrollerHandle} from './use_scroller_handle';

/*
 * This folder shows the posts of a channel or a thread, with separators and combined entries between them. Start with
 * this file; `ListRow` decides what an item is shown as. `PostScroller` scrolls and renders only the pages near the
 * view: see `pages.ts` for how the list is split.
 *
 * Other long lists use `virtua`. With it, the text that the user reads jumped when a message that begins above the view
 * got higher. In Chromium with a processor slowed 4 times, it also took 115 to 155 ms to show a channel of 60 messages,
 * in place of 60 ms, and a fling had three times as many late frames.
 */

interface Props extends RowOptions {
    /** The newest first. */
    postIds?: string[];
    /** Posts of others after this time are new. */
    lastViewedAt?: number;
    /** Shows a line above the new posts. */
    indicateNewMessages?: boolean;
    channelId?: string;
    /** The root post, if this is the list of a thread. */
    rootId?: string;
    /** Called when the user scrolls, or the posts change. */
    onMoved?: (place: ListPlace) => void;
    /** Called when the user scrolls near the oldest post. */
    onLoadMoreUp?: () => void;
    footer?: ReactNode;
    showMoreMessagesButton?: boolean;
}

const NO_POSTS: string[] = [];
/** Leaves the keyboard and the composer time to settle after a message was sent. */
const SCROLL_DELAY_MS = 400;

/** Returns the load that pull-to-refresh repeats. The posts around a linked post can't be refreshed. */
function getLoad({location, channelId, rootId}: Pick<Props, 'location' | 'channelId' | 'rootId'>): Load | undefined {
    if (location === PostListLocations.CHANNEL && channelId) {
        return newestChannelPosts(channelId);
    }
    return location === PostListLocations.THREAD && rootId ? threadPosts(rootId) : undefined;
}

/**
 * The posts of a channel, of a thread, or around a linked post, with the newest at the bottom. `footer` is shown above
 * the oldest one. Pulling up the end refreshes a channel or thread. The list also follows the link that opened the app,
 * and reports the visible posts, so that they load their images.
 */
export function PostList({
    postIds = NO_POSTS,
    lastViewedAt,
    indicateNewMessages = false,
    channelId = '',
    rootId,
    onMoved = emptyFunction,
    onLoadMoreUp = emptyFunction,
    footer,
    showMoreMessagesButton = false,
    location,
    highlightPostId,
    highlightPinnedOrFlagged,
    shouldRenderReplyButton,
    testID,
}: Props) {
    const {dispatch} = useStore();
    const scroller = useRef<ScrollerHandle>(null);
    const [selectItems] = useState(makePreparePostIdsForPostList);
    const items = useSelector(state => selectItems(state, postIds, lastViewedAt, indicateNewMessages));
    const oldestFirst = useMemo(() => items.toReversed(), [items]);
    const initialIndex = items.indexOf(highlightPostId ?? '');
    const rowOptions = useMemo<RowOptions>(
        () => ({location, highlightPostId, highlightPinnedOrFlagged, shouldRenderReplyButton, testID}),
        [location, highlightPostId, highlightPinnedOrFlagged, shouldRenderReplyButton, testID],
    );
    const load = getLoad({location, channelId, rootId});
    const {refreshing, onRefresh} = useRefresh(async () => load && dispatch(startLoad(load)));

    const hasItems = items.length > 0;
    useEffect(() => {
        if (channelId && hasItems) {
            PerfMarkerRecorder.end([PERF_MARKERS.CHANNEL_RENDER]);
        }
    }, [channelId, hasItems]);

    useLayoutEffect(() => {
        if (highlightPostId && initialIndex > 0) {
            scroller.current?.scrollToItem(highlightPostId);
        }
    }, [highlightPostId, initialIndex]);

    useEffect(
        () => AppEventEmitter.on('NAVIGATION_DISMISS_AND_POP_TO_ROOT', () => dispatch(closePermalink())),
        [dispatch],
    );
    useEffect(() => {
        let timer: ReturnType<typeof setTimeout>;
        const stop = AppEventEmitter.on('scroll-to-bottom', screen => {
            if (screen === location) {
                timer = setTimeout(() => scroller.current?.scrollToNewest(), SCROLL_DELAY_MS);
            }
        });
        return () => {
            stop();
            clearTimeout(timer);
        };
    }, [location]);

    const oldestInView = useRef('');
    const [isLineAbove, setIsLineAbove] = useState(false);
    /** The `lastViewedAt` of the last line that the user has seen or dismissed. */
    const [seenLine, setSeenLine] = useState<number>();
    const handleView = (inView: string[], isAtEnd: boolean) => {
        reportVisiblePosts(inView);
        oldestInView.current = inView[0] ?? '';
        const line = findNewMessagesLine(items, inView);
        const wasLineSeen = seenLine === lastViewedAt;
        if (line === 'in view') {
            setSeenLine(lastViewedAt);
        }
        setIsLineAbove(line === 'above');
        onMoved({isAtEnd, isLineSeen: wasLineSeen || !line || line === 'in view'});
    };

    return (
        <div className={styles.frame} data-testid={testID}>
            {/* Before the list, as screen readers and the Tab key would reach it only after all messages. */}
            {showMoreMessagesButton && (
                <MoreMessagesButton
                    key={`${channelId} ${lastViewedAt}`}
                    channelId={channelId}
                    isLineAbove={isLineAbove && seenLine !== lastViewedAt}
                    onClose={() => {
                        setSeenLine(lastViewedAt);
                        // The line may move below the view.
                        setIsLineAbove(false);
                        dispatch(resetUnreadMessageCount(channelId));
                    }}
                    scrollToLine={onStopped =>
                        scroller.current?.scrollToItem(START_OF_NEW_MESSAGES, {
                            animated: true,
                            movesFocus: true,
                            onStopped: () =>
                                onStopped(messageCount(items.slice(0, items.indexOf(oldestInView.current) + 1))),
                        })
                    }
                    testID={testID && `${testID}.more_messages_button`}
                />
            )}
            <PullToRefresh refreshing={refreshing} onRefresh={load && onRefresh}>
                <PostScroller
                    // A new key resets the scroll position: for another channel, and when the first posts load.
                    key={`${channelId} ${hasItems} ${highlightPostId}`}
                    ref={scroller}
                    items={oldestFirst}
                    oldestPostId={postIds.at(-1)}
                    openAt={highlightPostId}
                    rowOptions={rowOptions}
                    header={footer}
                    onView={handleView}
                    onLoadMoreUp={onLoadMoreUp}
                />
            </PullToRefresh>
            {load && <PostAnnouncer key={load.key} items={items} load={load} />}
        </div>
    );
}
