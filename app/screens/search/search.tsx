import {dismissKeyboard} from '@platform/keyboard';
import {replaceText} from '@platform/text_area';
import {useCallback, useEffect, useEffectEvent, useRef, useState} from 'react';
import type {VirtualizerHandle} from 'virtua';
import {Autocomplete} from '@/components/autocomplete/autocomplete';
import {SearchBarField} from '@/components/kit/fields/search_bar_field';
import type {RecentSearch} from '@/model/search';
import {dismissModal} from '@/navigation/helpers';
import {useComponentId} from '@/navigation/screen_context';
import type {ScreenProps} from '@/navigation/screens';
import styles from './search.module.css';
import {RESULTS_INDEX, SearchResults} from './search_results';
import {usePostSearch} from './use_post_search';
import {useRecentSearches} from './use_recent_searches';

/** Appends a modifier, such as "from:", to the search terms. */
const withModifier = (text: string, modifier: string): string =>
    text === '' || text.endsWith(' ') ? text + modifier : `${text} ${modifier}`;

/**
 * Searches the messages of the current team and of conversations, at once if there is an `initialValue`.
 * `SearchResults` shows them below the modifiers and recent searches.
 */
export function Search({initialValue = ''}: ScreenProps['Search']) {
    const componentId = useComponentId();
    const {recent, remember, forget} = useRecentSearches();
    const {status, error, startSearch, endSearch} = usePostSearch();
    const isFinished = status !== undefined && status !== 'loading';
    const [value, setValue] = useState(initialValue);
    const searchedText = useRef('');
    const input = useRef<HTMLInputElement>(null);
    const list = useRef<VirtualizerHandle>(null);
    const results = useRef<HTMLDivElement>(null);

    const searchFor = useCallback(
        (typed: string, isOrSearch?: boolean) => {
            const terms = typed.trim();
            if (terms) {
                searchedText.current = `${terms} `;
                setValue(searchedText.current);
                startSearch(terms, isOrSearch);
                remember(terms);
            }
        },
        [startSearch, remember],
    );
    const initialize = useEffectEvent(() => {
        if (initialValue) {
            searchFor(initialValue);
        }
    });
    useEffect(() => initialize(), []);

    const showResults = useEffectEvent(() => {
        // By now, the user may be typing the next search or have left the screen.
        if (value === searchedText.current && !results.current?.closest('[data-inactive]')) {
            dismissKeyboard();
            results.current?.focus({preventScroll: true, focusVisible: false});
        }
        list.current?.scrollToIndex(RESULTS_INDEX, {smooth: true});
    });
    useEffect(() => {
        if (isFinished) {
            showResults();
        }
    }, [isFinished]);
    const changeText = (typed: string) => {
        setValue(typed);
        if (!typed && status) {
            endSearch();
            list.current?.scrollTo(0);
        }
    };
    const addModifier = useCallback((modifier: string) => {
        if (input.current) {
            const text = withModifier(input.current.value, modifier);
            input.current.focus();
            // As if it were typed, so that the arrow keys choose a suggestion.
            replaceText(input.current, text);
            setValue(text);
        }
    }, []);
    const repeatSearch = useCallback(({terms, isOrSearch}: RecentSearch) => searchFor(terms, isOrSearch), [searchFor]);
    const removeRecent = useCallback(
        (search: RecentSearch) => {
            forget(search);
            // A failed search is repeated until it succeeds, which would add it again.
            if (status !== 'ready' && search.terms === searchedText.current.trim()) {
                endSearch();
            }
        },
        [forget, status, endSearch],
    );
    // The user may have corrected the terms that the server refused.
    const retry = useCallback(() => searchFor(input.current?.value ?? ''), [searchFor]);

    return (
        <>
            <header className="bar on-header" data-testid="search.screen">
                <SearchBarField
                    ref={input}
                    className={styles.field}
                    value={value}
                    showArrow
                    // The results have the focus, but the user may want to add a word.
                    isTextBox
                    autoFocus={!initialValue}
                    autoCapitalize="none"
                    onChangeText={changeText}
                    onSearchButtonPress={searchFor}
                    onCancelButtonPress={() => {
                        endSearch();
                        dismissModal({componentId});
                    }}
                    testID="search.search_bar"
                />
            </header>
            <Autocomplete field={input} value={value} onChangeText={changeText} isSearch />
            <SearchResults
                ref={list}
                resultsRef={results}
                status={status}
                error={error}
                onRetry={retry}
                recent={recent}
                onModifier={addModifier}
                onRecent={repeatSearch}
                onRemove={removeRecent}
            />
        </>
    );
}
