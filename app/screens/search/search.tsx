import {dismissKeyboard} from '@platform/keyboard';
import {useCallback, useEffect, useRef, useState} from 'react';
import {useDispatch, useSelector} from 'react-redux';
import type {VirtualizerHandle} from 'virtua';
import {
    clearSearch,
    getMorePostsForSearch,
    removeSearchTerms,
    searchPostsWithParams,
} from '@/actions/search/search_posts';
import {SearchBarField} from '@/components/kit/fields/search_bar_field';
import {SectionHeader} from '@/components/kit/rows/row';
import {FailedLoad} from '@/components/kit/states/failed_load';
import {LoadingSpinner} from '@/components/kit/states/loading_spinner';
import {EmptyState} from '@/components/kit/states/notices';
import {Skeleton} from '@/components/kit/states/skeleton';
import {ResultList} from '@/components/result_list/result_list';
import {useText} from '@/i18n/use_text';
import type {RecentSearch} from '@/model/search';
import {getUtcOffset} from '@/model/users/timezone';
import {dismissModal} from '@/navigation/helpers';
import {useComponentId} from '@/navigation/screen_context';
import type {ScreenProps} from '@/navigation/screens';
import {canViewArchivedChannels} from '@/store/selectors/channels/channel_browsing';
import {getCurrentTeamId} from '@/store/selectors/current';
import {makeGetSearchResults} from '@/store/selectors/posts/result_list';
import {getCurrentUserTimezone} from '@/store/selectors/settings/timezone';
import type {GlobalState} from '@/store/state';
import type {AppDispatch} from '@/store/store';
import styles from './search.module.css';
import {SearchHeader} from './search_header';

const LOOK = {tellsArchived: true, skipPinnedHeader: true};
const NO_SEARCHES: RecentSearch[] = [];
const NO_POSTS: string[] = [];
const RESULTS = 1;

/** A modifier after what is written already. */
export const withModifier = (text: string, modifier: string): string =>
    text === '' || text.endsWith(' ') ? text + modifier : `${text} ${modifier}`;

type Status = {is: 'idle' | 'searching' | 'done'} | {is: 'failed'; error: unknown};

/** The searches of this visit and those before it, the failed ones too. */
function useRecentSearches() {
    const dispatch = useDispatch<AppDispatch>();
    const teamId = useSelector(getCurrentTeamId);
    const stored = useSelector((state: GlobalState) => state.entities.search.recent[teamId]) ?? NO_SEARCHES;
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

/** Finds messages of the current team. */
export function Search({initialValue = ''}: ScreenProps['Search']) {
    const text = useText();
    const dispatch = useDispatch<AppDispatch>();
    const componentId = useComponentId();
    const teamId = useSelector(getCurrentTeamId);
    const timezone = useSelector(getCurrentUserTimezone);
    const showsArchived = useSelector(canViewArchivedChannels);
    const [getResults] = useState(makeGetSearchResults);
    const stored = useSelector(getResults);
    const isGettingMore = useSelector((state: GlobalState) => state.entities.search.isSearchGettingMore);
    const {recent, remember, forget} = useRecentSearches();
    const [value, setValue] = useState(initialValue);
    const [status, setStatus] = useState<Status>({is: 'idle'});
    // What an earlier search found does not answer this one.
    const postIds = status.is === 'done' ? stored : NO_POSTS;
    const input = useRef<HTMLInputElement>(null);
    const list = useRef<VirtualizerHandle>(null);
    const searches = useRef(0);

    const search = useCallback(
        async (written: string, isOrSearch?: boolean) => {
            const terms = written.trim();
            if (!terms) {
                return;
            }
            searches.current += 1;
            const own = searches.current;
            setValue(`${terms} `);
            setStatus({is: 'searching'});
            const {error} = await dispatch(
                searchPostsWithParams(teamId, {
                    terms,
                    is_or_search: isOrSearch,
                    time_zone_offset: getUtcOffset(timezone) * 60,
                    include_deleted_channels: showsArchived,
                }),
            );
            if (own === searches.current) {
                remember(terms);
                setStatus(error ? {is: 'failed', error} : {is: 'done'});
            }
        },
        [dispatch, remember, teamId, timezone, showsArchived],
    );
    const begin = useRef(() => search(initialValue));
    useEffect(() => {
        begin.current();
    }, []);

    const isOver = status.is === 'done' || status.is === 'failed';
    useEffect(() => {
        if (isOver) {
            dismissKeyboard();
            list.current?.scrollToIndex(RESULTS, {smooth: true});
        }
    }, [isOver]);

    const write = (written: string) => {
        setValue(written);
        if (!written && isOver) {
            dispatch(clearSearch());
            setStatus({is: 'idle'});
            list.current?.scrollTo(0);
        }
    };
    const addModifier = useCallback((modifier: string) => {
        setValue(written => withModifier(written, modifier));
        input.current?.focus();
    }, []);
    const searchAgain = useCallback(({terms, isOrSearch}: RecentSearch) => search(terms, isOrSearch), [search]);

    const results = () => {
        if (status.is === 'idle') {
            return undefined;
        }
        if (status.is === 'searching') {
            return <Skeleton shape="post" rows={3} />;
        }
        if (status.is === 'failed') {
            return <FailedLoad error={status.error} onRetry={() => search(value)} />;
        }
        return postIds.length > 0 ? (
            isGettingMore && <LoadingSpinner size="small" />
        ) : (
            <EmptyState title={text('mobile.search.no_results')} />
        );
    };
    return (
        <>
            <header className="bar on-header" data-testid="search.screen">
                <SearchBarField
                    ref={input}
                    className={styles.field}
                    value={value}
                    showArrow
                    autoFocus={!initialValue}
                    autoCapitalize="none"
                    onChangeText={write}
                    onSearchButtonPress={search}
                    onCancelButtonPress={() => {
                        dispatch(clearSearch());
                        dismissModal({componentId});
                    }}
                    testID="search.search_bar"
                />
            </header>
            <ResultList
                ref={list}
                postIds={postIds}
                look={LOOK}
                header={[
                    <SearchHeader
                        key="hints"
                        recent={recent}
                        onModifier={addModifier}
                        onRecent={searchAgain}
                        onRemove={forget}
                    />,
                    status.is !== 'idle' && (
                        <SectionHeader key="results">{text('search_header.results')}</SectionHeader>
                    ),
                ]}
                footer={results()}
                onLoadMore={() => value && postIds.length > 0 && dispatch(getMorePostsForSearch())}
                testID="search.results_list"
            />
        </>
    );
}
