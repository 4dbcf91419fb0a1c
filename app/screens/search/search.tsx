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
import {RESULTS, SearchResults} from './search_results';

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
    const [search, setSearch] = useState<Load>();
    const {status, error, retry} = useLoad(search);
    const isOver = search !== undefined && status !== 'loading';
    const input = useRef<HTMLInputElement>(null);
    const list = useRef<VirtualizerHandle>(null);

    const find = useCallback(
        (written: string, isOrSearch?: boolean) => {
            const terms = written.trim();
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
    const start = useEffectEvent(() => {
        if (initialValue) {
            find(initialValue);
        } else {
            input.current?.focus();
        }
    });
    useEffect(() => start(), []);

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
            setSearch(undefined);
            list.current?.scrollTo(0);
        }
    };
    const addModifier = useCallback((modifier: string) => {
        setValue(written => withModifier(written, modifier));
        input.current?.focus();
    }, []);
    const findAgain = useCallback(({terms, isOrSearch}: RecentSearch) => find(terms, isOrSearch), [find]);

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
                    onSearchButtonPress={find}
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
                status={search && status}
                error={error}
                onRetry={retry}
                recent={recent}
                onModifier={addModifier}
                onRecent={findAgain}
                onRemove={forget}
            />
        </>
    );
}
