/*
 * Draws one list that holds the search hints, the heading of the results, the posts and a footer.
 * The `status` from the parent decides what is shown of the results, while the posts and the
 * paging position come from the store for the current team. As long as the search is ready and has
 * not reached its end, `useNextPage` is given the next page to load, and the list asks for it
 * through `onLoadMore`.
 */
import {type CSSProperties, memo, type Ref, useEffect, useEffectEvent, useState} from 'react';
import type {VirtualizerHandle} from 'virtua';
import type {LoadState} from '@/actions/loads';
import {getMorePostsForSearch} from '@/actions/search/search_posts';
import {SectionHeader} from '@/components/kit/rows/row';
import {EmptyState} from '@/components/kit/states/empty_state';
import {Skeleton} from '@/components/kit/states/skeleton';
import {NextPageFooter} from '@/components/list/next_page_footer';
import {PostListRetry} from '@/components/post_list/post_list_retry';
import {ResultList} from '@/components/result_list/result_list';
import {useNextPage} from '@/hooks/use_next_page';
import {useText} from '@/i18n/use_text';
import {announce} from '@/navigation/announcer';
import {useSelector} from '@/store/react';
import {getCurrentTeamId} from '@/store/selectors/current';
import {makeGetShownSearchResults} from '@/store/selectors/posts/search_results';
import styles from './search.module.css';
import {SearchHeader, type SearchHints} from './search_header';

/** The index of the results in the list. */
export const RESULTS_INDEX = 1;

/**
 * Defined once, so that each render passes the same object to the list.
 */
const RESULT_LOOK = {showsArchived: true, skipPinnedHeader: true};
const NO_POSTS: string[] = [];

interface Props extends SearchHints {
    /** The status of the last search. Undefined before the first one. */
    status?: LoadState['status'];
    error: unknown;
    onRetry: () => void;
    /** The element with the header of the results. */
    resultsRef: Ref<HTMLDivElement>;
    ref: Ref<VirtualizerHandle>;
}

/**
 * A list with the modifiers and recent searches, and below them the results, of which it loads further pages. Memoised,
 * so that typing does not render the list again.
 */
export const SearchResults = memo(function SearchResults(props: Props) {
    // What remains after taking out the named props is exactly `SearchHints`, which goes to
    // `SearchHeader` unchanged.
    const {status, error, onRetry, resultsRef, ref, ...hints} = props;
    const text = useText();
    const [getResults] = useState(makeGetShownSearchResults);
    const stored = useSelector(getResults);
    const search = useSelector(state => state.entities.search.current[getCurrentTeamId(state)]);
    // True whenever there is no further page to ask for. The check of `search` also tells
    // TypeScript that it exists where the key is built below.
    const isComplete = status !== 'ready' || !search || search.isEnd;
    // Without a stored page this is 1, and after page 2 it is 3. The number only serves the key,
    // which thus changes with each page; the action itself is not given it.
    const page = (search?.params.page ?? 0) + 1;
    const next = useNextPage(
        isComplete ? undefined : {key: `page ${page} of "${search.params.terms}"`, run: getMorePostsForSearch()},
    );
    // Until the search ends, the store has the results of the last one. They stay if it fails.
    const postIds = status === 'ready' || status === 'failed' ? stored : NO_POSTS;

    // An effect event sees the latest posts without being a dependency, so further pages are not
    // announced again. An empty result is left to the footer, which has the role `status`.
    const announceResults = useEffectEvent(() => {
        if (postIds.length > 0) {
            announce(text('mobile.search.results', {count: postIds.length, hasMore: !isComplete}));
        }
    });
    useEffect(() => {
        if (status === 'ready') {
            announceResults();
        }
    }, [status]);

    // A failure draws nothing here, as the retry stands under the heading. With no posts but more
    // pages to come, the footer for the next page is shown, since it is too early to say that
    // nothing was found.
    const drawEnd = () => {
        switch (status) {
            case 'loading':
                return <Skeleton shape="post" rows={3} />;
            case 'failed':
                return null;
            default:
                return postIds.length > 0 || !isComplete ? (
                    next.status !== 'ready' && <NextPageFooter {...next} />
                ) : (
                    <EmptyState title={text('mobile.search.no_results')} />
                );
        }
    };
    // The results must stay the second entry of `header`, because `RESULTS_INDEX` is 1 and
    // `Search` scrolls there. Its `tabIndex` of -1 lets `Search` focus it from code while the Tab
    // key passes over it. Before the first search, `status` is undefined and both heading and
    // footer are left out.
    return (
        <ResultList
            ref={ref}
            postIds={postIds}
            look={RESULT_LOOK}
            header={[
                <SearchHeader key="hints" {...hints} />,
                status && (
                    <div key="results" ref={resultsRef} className={styles.results} tabIndex={-1} data-pane>
                        <SectionHeader>{text('search_header.results')}</SectionHeader>
                        {status === 'failed' && <PostListRetry error={error} retry={onRetry} />}
                    </div>
                ),
            ]}
            footer={
                status && (
                    <div role="status" className={styles.end} style={{'--results': postIds.length} as CSSProperties}>
                        {drawEnd()}
                    </div>
                )
            }
            onLoadMore={next.loadMore}
            testID="search.results_list"
        />
    );
});
