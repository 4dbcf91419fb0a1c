import {useState} from 'react';
import type {Load} from '@/actions/loads';
import {getThreads} from '@/actions/threads/threads';
import {useLoad} from '@/hooks/use_load';
import {useNextPage} from '@/hooks/use_next_page';
import {useRefresh} from '@/hooks/use_refresh';
import {useSelector} from '@/store/react';
import {getCurrentTeamId, getCurrentUserId} from '@/store/selectors/current';
import {
    getThreadCountsInCurrentTeam,
    getThreadOrderInCurrentTeam,
    getUnreadThreadOrderInCurrentTeam,
    getViewingGlobalThreadsUnread,
} from '@/store/selectors/threads';

/**
 * The ids of the followed threads in the chosen tab: the stored ones at once, then the first page, and more with
 * `loadMore`. `status`, `error` and `retry` refer to the first page.
 */
export function useFollowedThreads() {
    const userId = useSelector(getCurrentUserId);
    const teamId = useSelector(getCurrentTeamId);
    const isUnreads = useSelector(getViewingGlobalThreadsUnread);
    const allIds = useSelector(getThreadOrderInCurrentTeam);
    const unreadIds = useSelector(getUnreadThreadOrderInCurrentTeam);
    const {total = 0, total_unread_threads: unread = 0} = useSelector(getThreadCountsInCurrentTeam) ?? {};
    const ids = isUnreads ? unreadIds : allIds;
    const isComplete = total === 0 || ids.length === (isUnreads ? unread : total);

    /** The last thread of the latest page. Events add older threads to the end of the list, with a gap before them. */
    const [end, setEnd] = useState<string>();
    const last = end && ids.includes(end) ? end : ids.at(-1);
    const pageAfter = (threadId: string): Load => ({
        key: `${isUnreads ? 'unread' : 'all'} threads of team ${teamId} after ${threadId}`,
        async run(dispatch) {
            const result = await dispatch(getThreads(userId, teamId, {before: threadId, unread: isUnreads}));
            if (result.data?.threads.length) {
                setEnd(result.data.threads.at(-1)?.id);
            }
            return result;
        },
    });
    const first = useLoad(pageAfter(''));
    const next = useNextPage(first.status === 'ready' && !isComplete && last ? pageAfter(last) : undefined);
    return {
        ids,
        isUnreads,
        hasUnreads: unread > 0,
        ...first,
        refresh: useRefresh(first.retry),
        loadMore: next.loadMore,
        isLoadingMore: next.status !== 'ready',
    };
}
