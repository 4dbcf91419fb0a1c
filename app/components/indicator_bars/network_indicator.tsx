import {OrvicIcon} from '@/components/icons/orvic_icon';
import {LoadingSpinner} from '@/components/kit/states/loading_spinner';
import {IntlText} from '@/components/text/intl_text';
import {IndicatorBar} from './indicator_bar';
import styles from './indicator_bar.module.css';
import {useConnection} from './use_connection';

/** Says that the app gets no news, and why. */
export function NetworkIndicator() {
    const {isOnline, isConnected} = useConnection();
    const state = isConnected ? 'connected' : 'connecting';
    const id = `mobile.offlineIndicator.${isOnline ? state : 'offline'}` as const;
    return (
        <IndicatorBar
            isVisible={!isConnected}
            className={isConnected ? 'banner-good' : undefined}
            testID="network_indicator"
        >
            <IntlText id={id} className={styles.words} />
            {isOnline && <span>{isConnected ? <OrvicIcon name="check" /> : <LoadingSpinner size="small" />}</span>}
        </IndicatorBar>
    );
}
