import {useCallback, useState} from 'react';
import {removeSearchTerms} from '@/actions/search/search_posts';
import type {RecentSearch} from '@/model/search';
import {useDispatch, useSelector} from '@/store/react';
import {getCurrentTeamId} from '@/store/selectors/current';

const NO_SEARCHES: RecentSearch[] = [];

/**
 * Returns a record: `recent` has the searches that were stored when the screen opened, and those since. `remember` adds
 * one only to this list, `forget` also deletes it from the store.
 */
export function useRecentSearches() {
    const dispatch = useDispatch();
    const teamId = useSelector(getCurrentTeamId);
    const stored = useSelector(state => state.entities.search.recent[teamId]) ?? NO_SEARCHES;
    const [recent, setRecent] = useState(stored);
    const remember = useCallback(
        (terms: string) =>
            setRecent(known => (known.some(search => search.terms === terms) ? known : [...known, {terms}])),
        [],
    );
    const forget = useCallback(
        ({terms}: RecentSearch) => {
            setRecent(known => known.filter(search => search.terms !== terms));
            dispatch(removeSearchTerms(teamId, terms));
        },
        [dispatch, teamId],
    );
    return {recent, remember, forget};
}
