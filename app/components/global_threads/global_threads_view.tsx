import {FailedLoad} from '@/components/kit/states/failed_load';
import {Skeleton} from '@/components/kit/states/skeleton';
import {CustomList} from '@/components/list/custom_list';
import {NextPageFooter} from '@/components/list/next_page_footer';
import {useSteadyRows} from '@/components/list/steady_rows/use_steady_rows';
import {useDidUpdate} from '@/hooks/use_did_update';
import styles from './global_threads.module.css';
import {ThreadItem} from './thread_item';
import {ThreadListHeader} from './thread_list_header';
import {ThreadsEmptyState} from './threads_empty_state';
import {useFollowedThreads} from './use_followed_threads';

/** New threads wait until the rows may move. Those behind the last shown one are a further page. */
function keepThreads(shown: string[], current: string[]): string[] {
    const currentIds = new Set(current);
    const end = current.findLastIndex(id => shown.includes(id)) + 1;
    return [...shown.filter(id => currentIds.has(id)), ...current.slice(end)];
}

function ThreadList(threads: ReturnType<typeof useFollowedThreads>) {
    const {isUnreads, status, error, retry, refresh, next} = threads;
    const {rows, list, rowsRef, release, handlers} = useSteadyRows(threads.ids, keepThreads);
    // Shows what the user has been waiting for.
    useDidUpdate(release, [status, refresh.refreshing]);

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
                rowsRef={rowsRef}
                data={rows}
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
            <ThreadList key={threads.list} {...threads} />
        </main>
    );
}
