import {useCallback, useEffect, useRef, useState} from 'react';
import {getThreads} from '@/actions/threads/threads';
import {useDispatch, useSelector} from '@/store/react';
import {getCurrentTeamId, getCurrentUserId} from '@/store/selectors/current';
import {
    getThreadCountsInCurrentTeam,
    getThreadOrderInCurrentTeam,
    getUnreadThreadOrderInCurrentTeam,
    getViewingGlobalThreadsUnread,
} from '@/store/selectors/threads';

interface Load {
    loading?: 'first' | 'more' | 'refresh';
    /** Why the last page is missing. */
    error?: unknown;
}

/** The followed threads of the chosen tab: what is stored at once, the first page anew, more with `loadMore`. */
export function useFollowedThreads() {
    const dispatch = useDispatch();
    const userId = useSelector(getCurrentUserId);
    const teamId = useSelector(getCurrentTeamId);
    const isUnreads = useSelector(getViewingGlobalThreadsUnread);
    const allIds = useSelector(getThreadOrderInCurrentTeam);
    const unreadIds = useSelector(getUnreadThreadOrderInCurrentTeam);
    const {total = 0, total_unread_threads: unread = 0} = useSelector(getThreadCountsInCurrentTeam) ?? {};
    const ids = isUnreads ? unreadIds : allIds;
    const [{loading, error}, setLoad] = useState<Load>({loading: 'first'});
    const latest = useRef(0);
    /** The last thread of the last page. Events bring older ones, with a gap before them. */
    const end = useRef<string>(undefined);

    const load = useCallback(
        async (loading: Load['loading'], before = '') => {
            // Only the last of several lists asked for is still on its way to be seen.
            latest.current += 1;
            const call = latest.current;
            setLoad({loading});
            const result = await dispatch(getThreads(userId, teamId, {before, unread: isUnreads}));
            if (call === latest.current) {
                end.current = result.data?.threads.at(-1)?.id ?? end.current;
                setLoad({error: result.error});
            }
        },
        [dispatch, userId, teamId, isUnreads],
    );
    useEffect(() => {
        load('first');
    }, [load]);

    const isComplete = total === 0 || ids.length === (isUnreads ? unread : total);
    return {
        ids,
        isUnreads,
        hasUnreads: unread > 0,
        loading,
        error,
        loadMore: () => {
            if (!loading && ids.length > 0 && !isComplete) {
                load('more', ids.find(id => id === end.current) ?? ids.at(-1));
            }
        },
        refresh: () => {
            if (!loading) {
                load('refresh');
            }
        },
    };
}
