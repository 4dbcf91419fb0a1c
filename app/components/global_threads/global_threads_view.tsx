import {useEffect, useMemo, useRef} from 'react';
import type {VirtualizerHandle} from 'virtua';
import {FailedLoad} from '@/components/kit/states/failed_load';
import {Skeleton} from '@/components/kit/states/skeleton';
import {CustomList} from '@/components/list/custom_list';
import {NextPageFooter} from '@/components/list/next_page_footer';
import {useCalmRows} from '@/components/list/use_calm_rows';
import {useRowsUnderMouse} from '@/components/list/use_rows_under_mouse';
import {useStableRows} from '@/components/list/use_stable_rows';
import {useSelector} from '@/store/react';
import {getCurrentTeamId} from '@/store/selectors/current';
import styles from './global_threads.module.css';
import {ThreadItem} from './thread_item';
import {ThreadListHeader} from './thread_list_header';
import {ThreadsEmptyState} from './threads_empty_state';
import {useFollowedThreads} from './use_followed_threads';

/** Returns the threads in their previous order, followed by new ones. */
function keepOrder(before: string[], ids: string[]): string[] {
    const listed = new Set(ids);
    return [...new Set([...before.filter(id => listed.has(id)), ...ids])];
}

function ThreadList(threads: ReturnType<typeof useFollowedThreads>) {
    const {isUnreads, status, error, retry, refresh, next} = threads;
    const list = useRef<HTMLDivElement>(null);
    const {rows: heldIds, handlers} = useRowsUnderMouse(useCalmRows(threads.ids, threads.ids, list));
    const ids = useMemo(() => keepOrder(heldIds, threads.ids), [heldIds, threads.ids]);
    const teamId = useSelector(getCurrentTeamId);
    const rows = useRef<VirtualizerHandle>(null);
    useStableRows(ids, list, rows);
    // biome-ignore lint/correctness/useExhaustiveDependencies: another list starts at the top
    useEffect(() => {
        list.current?.scrollTo({top: 0});
    }, [teamId, isUnreads]);

    const renderPlaceholder = () => {
        if (status === 'loading') {
            return <Skeleton shape="post" />;
        }
        return status === 'failed' ? (
            <FailedLoad error={error} onRetry={retry} />
        ) : (
            <ThreadsEmptyState isUnreads={isUnreads} />
        );
    };
    return (
        <div className={styles.view} {...handlers}>
            <CustomList
                ref={list}
                rowsRef={rows}
                data={ids}
                renderItem={({id}) => <ThreadItem threadId={id} />}
                onLoadMore={next.loadMore}
                {...refresh}
                loading={next.status !== 'ready'}
                loadingComponent={<NextPageFooter {...next} />}
                noResults={renderPlaceholder()}
                testID="global_threads"
            />
        </div>
    );
}

/**
 * The list of threads that the user follows in the current team, with tabs for all and the unread ones. It takes the
 * place of a channel's posts.
 */
export function GlobalThreadsView() {
    const threads = useFollowedThreads();
    const {ids, isUnreads, hasUnreads} = threads;
    return (
        <main className={styles.view} tabIndex={-1} data-pane>
            {(isUnreads || ids.length > 0) && <ThreadListHeader viewingUnreads={isUnreads} haveUnreads={hasUnreads} />}
            <ThreadList {...threads} />
        </main>
    );
}
