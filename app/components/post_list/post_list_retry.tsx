import {OrvicIcon} from '@/components/icons/orvic_icon';
import {useLoadError} from '@/components/kit/states/failed_load';
import {useText} from '@/i18n/use_text';
import styles from './post_list_retry.module.css';

/** Shown instead of posts that could not be loaded, with the error and a large button that loads them again. */
export function PostListRetry({error, retry}: {error: unknown; retry: () => void}) {
    const text = useText();
    const {message} = useLoadError(error);
    return (
        <div role="alert" className="empty">
            <button type="button" className={`touchable touchable-opacity ${styles.retry}`} onClick={retry}>
                <OrvicIcon name="refresh" className={styles.icon} />
                {text('mobile.post.retry')}
            </button>
            <p>{message}</p>
        </div>
    );
}
