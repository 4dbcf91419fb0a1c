import {dismissKeyboard} from '@platform/keyboard';
import {useCallback, useEffect, useEffectEvent, useRef, useState} from 'react';
import type {VirtualizerHandle} from 'virtua';
import {clearSearch, removeSearchTerms, searchPostsWithParams} from '@/actions/search/search_posts';
import {Autocomplete} from '@/components/autocomplete/autocomplete';
import {SearchBarField} from '@/components/kit/fields/search_bar_field';
import type {RecentSearch} from '@/model/search';
import {getUtcOffsetForTimeZone} from '@/model/users/timezone';
import {dismissModal} from '@/navigation/helpers';
import {useComponentId} from '@/navigation/screen_context';
import type {ScreenProps} from '@/navigation/screens';
import {useDispatch, useSelector} from '@/store/react';
import {canViewArchivedChannels} from '@/store/selectors/channels/channel_browsing';
import {getCurrentTeamId} from '@/store/selectors/current';
import {getCurrentUserTimezone} from '@/store/selectors/settings/timezone';
import {latestOnly} from '@/utils/latest_only';
import styles from './search.module.css';
import {RESULTS, SearchResults, type SearchStatus} from './search_results';

const NO_SEARCHES: RecentSearch[] = [];

/** A modifier after what is written already. */
const withModifier = (text: string, modifier: string): string =>
    text === '' || text.endsWith(' ') ? text + modifier : `${text} ${modifier}`;

/** The searches of this visit and those before it, the failed ones too. */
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

/** Finds messages of the current team. */
export function Search({initialValue = ''}: ScreenProps['Search']) {
    const dispatch = useDispatch();
    const componentId = useComponentId();
    const teamId = useSelector(getCurrentTeamId);
    const timezone = useSelector(getCurrentUserTimezone);
    const showsArchived = useSelector(canViewArchivedChannels);
    const {recent, remember, forget} = useRecentSearches();
    const [value, setValue] = useState(initialValue);
    const [status, setStatus] = useState<SearchStatus>({is: 'idle'});
    const input = useRef<HTMLInputElement>(null);
    const list = useRef<VirtualizerHandle>(null);
    const [begin] = useState(latestOnly);

    const search = useCallback(
        async (written: string, isOrSearch?: boolean) => {
            const terms = written.trim();
            if (!terms) {
                return;
            }
            const isLatest = begin();
            setValue(`${terms} `);
            setStatus({is: 'searching'});
            const {error} = await dispatch(
                searchPostsWithParams(teamId, {
                    terms,
                    is_or_search: isOrSearch,
                    time_zone_offset: getUtcOffsetForTimeZone(timezone) * 60,
                    include_deleted_channels: showsArchived,
                }),
            );
            if (isLatest()) {
                remember(terms);
                setStatus(error ? {is: 'failed', error, retry: () => search(terms, isOrSearch)} : {is: 'done'});
            }
        },
        [begin, dispatch, remember, teamId, timezone, showsArchived],
    );
    const start = useEffectEvent(() => {
        if (initialValue) {
            search(initialValue);
        } else {
            input.current?.focus();
        }
    });
    useEffect(() => start(), []);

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

    return (
        <>
            <header className="bar on-header" data-testid="search.screen">
                <SearchBarField
                    ref={input}
                    className={styles.field}
                    value={value}
                    showArrow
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
            <Autocomplete field={input} value={value} onChangeText={write} isSearch />
            <SearchResults
                ref={list}
                status={status}
                recent={recent}
                onModifier={addModifier}
                onRecent={searchAgain}
                onRemove={forget}
            />
        </>
    );
}
