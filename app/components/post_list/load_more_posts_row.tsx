import {LoadingSpinner} from '@/components/kit/states/loading_spinner';
import {IntlText} from '@/components/text/intl_text';
import {useText} from '@/i18n/use_text';
import {useSelector} from '@/store/react';
import styles from './load_more_posts_row.module.css';

/**
 * The row above the oldest post. The list renders it while the server may have older ones. A tap loads them. Shows a
 * spinner, and a text instead while they are loading.
 */
export function LoadMorePostsRow({channelId, loadMore}: {channelId: string; loadMore?: () => void}) {
    const text = useText();
    const isLoading = useSelector(state => Boolean(state.views.channel.loadingPosts[channelId]));
    return (
        <button
            type="button"
            className={styles.row}
            aria-label={isLoading ? undefined : text('mobile.posts_view.load_older')}
            onClick={isLoading ? undefined : loadMore}
        >
            {isLoading ? <IntlText id="mobile.loading_posts" /> : <LoadingSpinner size="small" />}
        </button>
    );
}
