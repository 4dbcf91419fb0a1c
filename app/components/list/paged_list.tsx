import {useRef} from 'react';
import {Button} from '@/components/kit/buttons/button';
import {EmptyState} from '@/components/kit/states/empty_state';
import {FailedLoad} from '@/components/kit/states/failed_load';
import {Skeleton} from '@/components/kit/states/skeleton';
import type {usePagedSearch} from '@/hooks/use_paged_search';
import {useText} from '@/i18n/use_text';
import {CustomList, type CustomListProps, type ListItem} from './custom_list';
import {NoSearchResults} from './no_search_results';
import styles from './paged_list.module.css';
import {useMovingTop} from './use_moving_top';

interface Props {
    /** Provides the state and loads the pages. The rows to show are passed as `data`. */
    list: ReturnType<typeof usePagedSearch<unknown>>;
    /** Shown below the rows while the next page loads. */
    loadingText: string;
    /** Shown if the list is empty without a search term. */
    emptyText?: string;
    /** The shape of the rows while the first page loads. */
    skeleton?: 'row' | 'user';
}

/** A list that loads page by page with `usePagedSearch`, with placeholders for the loading, empty and failed states. */
export function PagedList<T extends ListItem>(props: Props & CustomListProps<T>) {
    const {list, loadingText, emptyText, skeleton = 'row', ...rest} = props;
    const text = useText();
    const {term, status, error, isComplete, retry} = list;
    const hasFailed = status === 'failed';
    const rows = useRef<HTMLDivElement>(null);
    useMovingTop(rows, term);

    const renderPlaceholder = () => {
        if (hasFailed) {
            return <FailedLoad error={error} onRetry={retry} />;
        }
        if (status === 'loading' || !(term || isComplete)) {
            return <Skeleton shape={skeleton} />;
        }
        return term ? <NoSearchResults /> : <EmptyState title={emptyText ?? text('mobile.custom_list.no_results')} />;
    };
    const footer = hasFailed ? (
        <Button onPress={retry}>{text('mobile.failed_network_action.retry')}</Button>
    ) : (
        loadingText
    );
    const hasRows = rest.data.length > 0;
    return (
        <CustomList
            {...rest}
            ref={rows}
            searchTerm={term}
            onLoadMore={list.loadMore}
            loading={hasRows && status !== 'ready'}
            loadingComponent={<p className={styles.footer}>{footer}</p>}
            noResults={renderPlaceholder()}
        />
    );
}
