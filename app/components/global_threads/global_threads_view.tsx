import {useEffect, useRef} from 'react';
import {
    handleViewingGlobalThreadsAll,
    handleViewingGlobalThreadsUnreads,
    markAllThreadsInTeamRead,
} from '@/actions/threads/threads';
import {ask} from '@/alerts/alerts';
import {IconButton} from '@/components/kit/buttons/icon_button';
import {FailedLoad} from '@/components/kit/states/failed_load';
import {LoadingSpinner} from '@/components/kit/states/loading_spinner';
import {EmptyState} from '@/components/kit/states/notices';
import {Skeleton} from '@/components/kit/states/skeleton';
import {Tabs} from '@/components/kit/tabs';
import {CustomList} from '@/components/list/custom_list';
import {useDeepLink} from '@/components/post_list/use_deep_link';
import {useText} from '@/i18n/use_text';
import {useDispatch, useSelector} from '@/store/react';
import {getCurrentTeamId, getCurrentUserId} from '@/store/selectors/current';
import {EmptyThreadsDrawing} from './empty_threads_drawing';
import styles from './global_threads.module.css';
import {ThreadItem} from './thread_item';
import {useFollowedThreads} from './use_followed_threads';

function NoThreads({isUnreads}: {isUnreads: boolean}) {
    const text = useText();
    const [title, message] = isUnreads
        ? (['global_threads.emptyUnreads.title', 'global_threads.emptyUnreads.message'] as const)
        : (['global_threads.emptyThreads.title', 'global_threads.emptyThreads.message'] as const);
    return (
        <EmptyState title={text(title)} drawing={<EmptyThreadsDrawing />}>
            {text(message)}
        </EmptyState>
    );
}

/** The threads that the user follows in the current team, in the place of a channel's posts. */
export function GlobalThreadsView() {
    const text = useText();
    const dispatch = useDispatch();
    const userId = useSelector(getCurrentUserId);
    const teamId = useSelector(getCurrentTeamId);
    const {ids, isUnreads, hasUnreads, status, error, retry, refresh, loadMore, isLoadingMore} = useFollowedThreads();
    const list = useRef<HTMLDivElement>(null);
    useDeepLink();
    // biome-ignore lint/correctness/useExhaustiveDependencies: another list begins at its top
    useEffect(() => {
        list.current?.scrollTo({top: 0});
    }, [teamId, isUnreads]);

    const standIn = () => {
        if (status === 'loading') {
            return <Skeleton shape="post" />;
        }
        return status === 'failed' ? <FailedLoad error={error} onRetry={retry} /> : <NoThreads isUnreads={isUnreads} />;
    };
    const markAllAsRead = async () => {
        const isSure = await ask({
            title: 'global_threads.markAllRead.title',
            text: 'global_threads.markAllRead.message',
            accept: 'global_threads.markAllRead.markRead',
            decline: 'global_threads.markAllRead.cancel',
        });
        if (isSure) {
            dispatch(markAllThreadsInTeamRead(userId, teamId));
        }
    };
    const unreads = (
        <span className={styles.unreads}>
            {text('global_threads.unreads')}
            {hasUnreads && <i className={`dot ${styles.dot}`} data-testid="global_threads.unreads_dot" />}
        </span>
    );
    return (
        <>
            {(isUnreads || ids.length > 0) && (
                <Tabs
                    tabs={[
                        {id: 'all', label: text('global_threads.allThreads'), testID: 'global_threads.all_threads'},
                        {id: 'unreads', label: unreads, testID: 'global_threads.unread_threads'},
                    ]}
                    selected={isUnreads ? 'unreads' : 'all'}
                    onSelect={id =>
                        dispatch(id === 'all' ? handleViewingGlobalThreadsAll() : handleViewingGlobalThreadsUnreads())
                    }
                >
                    <IconButton
                        icon="playlist-check"
                        label={text('global_threads.markAllRead.label')}
                        onPress={markAllAsRead}
                        testID="global_threads.mark_all_read"
                    />
                </Tabs>
            )}
            <CustomList
                ref={list}
                data={ids}
                renderItem={({id}) => <ThreadItem threadId={id} />}
                onLoadMore={loadMore}
                {...refresh}
                loading={isLoadingMore}
                loadingComponent={<LoadingSpinner size="small" />}
                noResults={standIn()}
                testID="global_threads"
            />
        </>
    );
}
