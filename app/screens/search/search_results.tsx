import {type CSSProperties, memo, type Ref, useState} from 'react';
import type {VirtualizerHandle} from 'virtua';
import {getMorePostsForSearch} from '@/actions/search/search_posts';
import {SectionHeader} from '@/components/kit/rows/row';
import {FailedLoad} from '@/components/kit/states/failed_load';
import {LoadingSpinner} from '@/components/kit/states/loading_spinner';
import {EmptyState} from '@/components/kit/states/notices';
import {Skeleton} from '@/components/kit/states/skeleton';
import {ResultList} from '@/components/result_list/result_list';
import {useText} from '@/i18n/use_text';
import {useDispatch, useSelector} from '@/store/react';
import {makeGetShownSearchResults} from '@/store/selectors/posts/result_list';
import styles from './search.module.css';
import {SearchHeader, type SearchHints} from './search_header';

/** How the last search went. */
export type SearchStatus = {is: 'idle' | 'searching' | 'done'} | {is: 'failed'; error: unknown; retry: () => void};

/** The place of the results in the list. */
export const RESULTS = 1;

const LOOK = {tellsArchived: true, skipPinnedHeader: true};
const NO_POSTS: string[] = [];

interface Props extends SearchHints {
    status: SearchStatus;
    ref: Ref<VirtualizerHandle>;
}

/** What can be searched for, with what was found below. Letters that are written into the field leave it alone. */
export const SearchResults = memo(function SearchResults({status, ref, ...hints}: Props) {
    const text = useText();
    const dispatch = useDispatch();
    const [getResults] = useState(makeGetShownSearchResults);
    const stored = useSelector(getResults);
    const isGettingMore = useSelector(state => state.entities.search.isSearchGettingMore);
    // What an earlier search found does not answer this one.
    const postIds = status.is === 'done' ? stored : NO_POSTS;

    const drawEnd = () => {
        switch (status.is) {
            case 'searching':
                return <Skeleton shape="post" rows={3} />;
            case 'failed':
                return <FailedLoad error={status.error} onRetry={status.retry} />;
            default:
                return postIds.length > 0 ? (
                    isGettingMore && <LoadingSpinner size="small" />
                ) : (
                    <EmptyState title={text('mobile.search.no_results')} />
                );
        }
    };
    return (
        <ResultList
            ref={ref}
            postIds={postIds}
            look={LOOK}
            header={[
                <SearchHeader key="hints" {...hints} />,
                status.is !== 'idle' && (
                    <div key="results" className={styles.results}>
                        <SectionHeader>{text('search_header.results')}</SectionHeader>
                    </div>
                ),
            ]}
            footer={
                status.is !== 'idle' && (
                    <div className={styles.end} style={{'--results': postIds.length} as CSSProperties}>
                        {drawEnd()}
                    </div>
                )
            }
            onLoadMore={() => postIds.length > 0 && dispatch(getMorePostsForSearch())}
            testID="search.results_list"
        />
    );
});
