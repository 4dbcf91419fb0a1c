import {dismissKeyboard} from '@platform/keyboard';
import {useCallback, useEffect, useEffectEvent, useRef, useState} from 'react';
import type {VirtualizerHandle} from 'virtua';
import type {Load} from '@/actions/loads';
import {clearSearch, removeSearchTerms, searchPostsWithParams} from '@/actions/search/search_posts';
import {Autocomplete} from '@/components/autocomplete/autocomplete';
import {SearchBarField} from '@/components/kit/fields/search_bar_field';
import {useLoad} from '@/hooks/use_load';
import type {RecentSearch} from '@/model/search';
import {getUtcOffsetForTimeZone} from '@/model/users/timezone';
import {dismissModal} from '@/navigation/helpers';
import {useComponentId} from '@/navigation/screen_context';
import type {ScreenProps} from '@/navigation/screens';
import {useDispatch, useSelector} from '@/store/react';
import {canViewArchivedChannels} from '@/store/selectors/channels/channel_browsing';
import {getCurrentTeamId} from '@/store/selectors/current';
import {getCurrentUserTimezone} from '@/store/selectors/settings/timezone';
import {generateId} from '@/utils/generate_id';
import styles from './search.module.css';
import {RESULTS_INDEX, SearchResults} from './search_results';

const NO_SEARCHES: RecentSearch[] = [];

/** Appends a modifier, such as "from:", to the search terms. */
const withModifier = (text: string, modifier: string): string =>
    text === '' || text.endsWith(' ') ? text + modifier : `${text} ${modifier}`;

/** Returns the stored recent searches, and all searches since the screen was opened. The store has no failed ones. */
function useRecentSearches() {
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

/** Searches the messages of the current team. `SearchResults` shows them below the modifiers and recent searches. */
export function Search({initialValue = ''}: ScreenProps['Search']) {
    const dispatch = useDispatch();
    const componentId = useComponentId();
    const teamId = useSelector(getCurrentTeamId);
    const timezone = useSelector(getCurrentUserTimezone);
    const showsArchived = useSelector(canViewArchivedChannels);
    const {recent, remember, forget} = useRecentSearches();
    const [value, setValue] = useState(initialValue);
    const [search, setSearch] = useState<Load>();
    const {status, error, retry} = useLoad(search);
    const isFinished = search !== undefined && status !== 'loading';
    const input = useRef<HTMLInputElement>(null);
    const list = useRef<VirtualizerHandle>(null);

    const startSearch = useCallback(
        (typed: string, isOrSearch?: boolean) => {
            const terms = typed.trim();
            if (!terms) {
                return;
            }
            setValue(`${terms} `);
            const request = searchPostsWithParams(teamId, {
                terms,
                is_or_search: isOrSearch,
                time_zone_offset: getUtcOffsetForTimeZone(timezone) * 60,
                include_deleted_channels: showsArchived,
            });
            setSearch({
                key: `search ${generateId()}`,
                async run(dispatch) {
                    const result = await dispatch(request);
                    remember(terms);
                    return result;
                },
            });
        },
        [remember, teamId, timezone, showsArchived],
    );
    const initialize = useEffectEvent(() => {
        if (initialValue) {
            startSearch(initialValue);
        } else {
            input.current?.focus();
        }
    });
    useEffect(() => initialize(), []);

    useEffect(() => {
        if (isFinished) {
            dismissKeyboard();
            list.current?.scrollToIndex(RESULTS_INDEX, {smooth: true});
        }
    }, [isFinished]);

    const changeText = (typed: string) => {
        setValue(typed);
        if (!typed && isFinished) {
            dispatch(clearSearch());
            setSearch(undefined);
            list.current?.scrollTo(0);
        }
    };
    const addModifier = useCallback((modifier: string) => {
        setValue(typed => withModifier(typed, modifier));
        input.current?.focus();
    }, []);
    const repeatSearch = useCallback(
        ({terms, isOrSearch}: RecentSearch) => startSearch(terms, isOrSearch),
        [startSearch],
    );

    return (
        <>
            <header className="bar on-header" data-testid="search.screen">
                <SearchBarField
                    ref={input}
                    className={styles.field}
                    value={value}
                    showArrow
                    autoCapitalize="none"
                    onChangeText={changeText}
                    onSearchButtonPress={startSearch}
                    onCancelButtonPress={() => {
                        dispatch(clearSearch());
                        dismissModal({componentId});
                    }}
                    testID="search.search_bar"
                />
            </header>
            <Autocomplete field={input} value={value} onChangeText={changeText} isSearch />
            <SearchResults
                ref={list}
                status={search && status}
                error={error}
                onRetry={retry}
                recent={recent}
                onModifier={addModifier}
                onRecent={repeatSearch}
                onRemove={forget}
            />
        </>
    );
}
