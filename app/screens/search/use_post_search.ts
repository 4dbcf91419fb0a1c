import {useCallback, useState} from 'react';
import type {Load} from '@/actions/loads';
import {clearSearch, searchPostsWithParams} from '@/actions/search/search_posts';
import {useLoad} from '@/hooks/use_load';
import {getUtcOffsetForTimeZone} from '@/model/users/timezone';
import {useDispatch, useSelector} from '@/store/react';
import {canViewArchivedChannels} from '@/store/selectors/channels/channel_browsing';
import {getCurrentTeamId} from '@/store/selectors/current';
import {getCurrentUserTimezone} from '@/store/selectors/settings/timezone';
import {generateId} from '@/utils/generate_id';

/**
 * Searches the posts of the current team with `startSearch`, and stores the results until `endSearch` is called.
 * `status` is undefined while there is no search.
 */
export function usePostSearch() {
    const dispatch = useDispatch();
    const teamId = useSelector(getCurrentTeamId);
    const timezone = useSelector(getCurrentUserTimezone);
    const showsArchived = useSelector(canViewArchivedChannels);
    const [search, setSearch] = useState<Load>();
    const {status, error} = useLoad(search);

    const startSearch = useCallback(
        (terms: string, isOrSearch?: boolean) => {
            const request = searchPostsWithParams(teamId, {
                terms,
                is_or_search: isOrSearch,
                time_zone_offset: getUtcOffsetForTimeZone(timezone) * 60,
                include_deleted_channels: showsArchived,
            });
            setSearch({key: `search ${generateId()}`, run: request});
        },
        [teamId, timezone, showsArchived],
    );
    const endSearch = useCallback(() => {
        dispatch(clearSearch());
        setSearch(undefined);
    }, [dispatch]);
    return {status: search && status, error, startSearch, endSearch};
}
