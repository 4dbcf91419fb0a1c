import {Banner} from '@/components/kit/states/banner';
import {Skeleton} from '@/components/kit/states/skeleton';
import {IntlText} from '@/components/text/intl_text';
import {useSelector} from '@/store/react';
import styles from './channel_loader.module.css';

interface Props {
    channelIsLoading?: boolean;
}

/**
 * A placeholder while messages load, by default those of the current channel. After ten seconds, a banner says that the
 * app is still trying.
 */
export function ChannelLoader({channelIsLoading}: Props) {
    const isLoading = useSelector(state => channelIsLoading ?? state.views.channel.loading);
    return (
        isLoading && (
            <div className={styles.loader}>
                <Skeleton shape="post" />
                <Banner className={styles.waiting}>
                    <IntlText id="mobile.channel_loader.still_loading" />
                </Banner>
            </div>
        )
    );
}
