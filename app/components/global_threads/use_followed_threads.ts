import {useState} from 'react';
import type {Load} from '@/actions/loads';
import {getThreads} from '@/actions/threads/load_threads';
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
 * `next.loadMore`. `status`, `error` and `retry` refer to the first page. `list` differs by team and tab.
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

    const list = `${isUnreads ? 'unread' : 'all'} threads of team ${teamId}`;
    /**
     * The last thread of the latest page, by list. Events and the other tab add older threads to the end of a list, with
     * a gap before them.
     */
    const [ends, setEnds] = useState<Partial<Record<string, string>>>({});
    const end = ends[list];
    const last = end && ids.includes(end) ? end : ids.at(-1);
    const pageAfter = (threadId: string): Load => ({
        key: `${list} after ${threadId}`,
        async run(dispatch) {
            const result = await dispatch(getThreads(userId, teamId, {before: threadId, unread: isUnreads}));
            const lastLoaded = result.data?.threads.at(-1);
            if (lastLoaded) {
                setEnds(known => ({...known, [list]: lastLoaded.id}));
            }
            return result;
        },
    });
    const first = useLoad(pageAfter(''));
    const next = useNextPage(first.status === 'ready' && !isComplete && last ? pageAfter(last) : undefined);
    return {
        list,
        ids,
        isUnreads,
        hasUnreads: unread > 0,
        ...first,
        refresh: useRefresh(first.retry),
        next,
    };
}
