import {useEffect} from 'react';
import {startLoad} from '@/actions/loads';
import {newestChannelPosts} from '@/actions/posts/loading/load_channel_posts';
import {useText} from '@/i18n/use_text';
import {RequestStatus} from '@/model/requests';
import {announce} from '@/navigation/announcer';
import {useDispatch, useSelector} from '@/store/react';
import {getCurrentChannelId} from '@/store/selectors/current';
import {getPostIdsInCurrentChannel} from '@/store/selectors/posts/posts';
import type {GlobalState} from '@/store/state';
import {IndicatorBar} from './indicator_bar';
import styles from './indicator_bar.module.css';

/** Not shown while `NetworkIndicator` explains the failure, or while the channel shows it in place of its messages. */
const isRetryNeeded = (state: GlobalState): boolean =>
    state.views.channel.retryFailed &&
    state.requests.general.websocket.status === RequestStatus.SUCCESS &&
    Boolean(getPostIdsInCurrentChannel(state)?.length);

/** Shows that messages of the channel may be missing after a failed load. A tap loads the newest ones at once. */
export function RetryBar() {
    const dispatch = useDispatch();
    const channelId = useSelector(getCurrentChannelId);
    const failed = useSelector(isRetryNeeded);
    const text = useText()('mobile.retry_message');
    useEffect(() => {
        if (failed) {
            announce(text);
        }
    }, [failed, text]);
    const retry = () => channelId && dispatch(startLoad(newestChannelPosts(channelId)));
    return (
        <IndicatorBar isVisible={failed} className={styles.retry} onPress={retry} testID="retry_bar">
            <span className="two-lines">{text}</span>
        </IndicatorBar>
    );
}
