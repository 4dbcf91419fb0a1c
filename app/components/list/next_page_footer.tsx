import {Button} from '@/components/kit/buttons/button';
import {LoadingSpinner} from '@/components/kit/states/loading_spinner';
import type {useNextPage} from '@/hooks/use_next_page';
import {useText} from '@/i18n/use_text';
import styles from './next_page_footer.module.css';

/** Shown below a list while its next page loads. If that fails, it is a button to retry. */
export function NextPageFooter({status, retry}: Pick<ReturnType<typeof useNextPage>, 'status' | 'retry'>) {
    const text = useText();
    return status === 'failed' ? (
        <Button className={styles.retry} onPress={retry}>
            {text('mobile.failed_network_action.retry')}
        </Button>
    ) : (
        <LoadingSpinner size="small" />
    );
}
