import {useEffect, useEffectEvent} from 'react';
import {Banner} from '@/components/kit/states/notices';
import {Skeleton} from '@/components/kit/states/skeleton';
import {IntlText} from '@/components/text/intl_text';
import {useSelector} from '@/store/react';
import styles from './channel_loader.module.css';

interface Props {
    /** Whether the channel in view is loading, when left out. */
    channelIsLoading?: boolean;
    /** Called again and again while the loader is there. */
    retryLoad?: () => void;
}

const RETRY_INTERVAL = 10_000;

/** Stands where messages will be, while they load. */
export function ChannelLoader({channelIsLoading, retryLoad}: Props) {
    const isLoading = useSelector(state => channelIsLoading ?? state.views.channel.loading);
    const retries = retryLoad !== undefined;
    const retry = useEffectEvent(() => retryLoad?.());
    useEffect(() => {
        const timer = retries ? setInterval(() => retry(), RETRY_INTERVAL) : undefined;
        return () => clearInterval(timer);
    }, [retries]);

    return (
        isLoading && (
            <div className={styles.loader}>
                <Skeleton shape="post" />
                {retries && (
                    <Banner className={styles.waiting}>
                        <IntlText id="mobile.channel_loader.still_loading" />
                    </Banner>
                )}
            </div>
        )
    );
}
