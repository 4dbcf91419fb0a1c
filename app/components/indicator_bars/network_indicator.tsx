import {currentAppState, onAppStateChange} from '@platform/app_state';
import {isOnline, onNetworkChange} from '@platform/network';
import {useEffect, useRef, useState, useSyncExternalStore} from 'react';
import {keepConnected} from '@/actions/live/keep_connected';
import {clearChannelNotifications} from '@/actions/notifications/clear_notifications';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {LoadingSpinner} from '@/components/kit/states/loading_spinner';
import {useText} from '@/i18n/use_text';
import {RequestStatus} from '@/model/requests';
import {announce} from '@/navigation/announcer';
import {useSelector, useStore} from '@/store/react';
import {getCurrentUserId} from '@/store/selectors/current';
import {getVisibleChannelId} from '@/store/selectors/threads';
import {IndicatorBar} from './indicator_bar';
import styles from './indicator_bar.module.css';

/** A single close is not shown, as the connection is usually back at once. */
const MIN_FAILURES = 2;
/** On a dead line, it takes the browser half a minute to report a failure. On a slow one, a reconnect takes less time. */
const MAX_CONNECTING_MS = 7000;
const CLEAR_DELAY_MS = 1500;

/** Whether the app counts as connected for the user: until it is offline, or reconnecting fails or takes long. */
function useIsConnected(isDeviceOnline: boolean): boolean {
    const {status, error: failures} = useSelector(state => state.requests.general.websocket);
    const [isConnected, setConnected] = useState(true);
    const appState = useSyncExternalStore(onAppStateChange, currentAppState);
    const hasFailed = !isDeviceOnline || Number(failures ?? 0) >= MIN_FAILURES;
    useEffect(() => {
        if (status === RequestStatus.SUCCESS) {
            setConnected(true);
        } else if (hasFailed) {
            setConnected(false);
        } else if (appState === 'active') {
            const timer = setTimeout(() => setConnected(false), MAX_CONNECTING_MS);
            return () => clearTimeout(timer);
        }
        return undefined;
    }, [status, hasFailed, appState]);
    return isConnected;
}

/**
 * Shows that the app is not connected, and why. While this is mounted, it also keeps the app connected, and clears the
 * notifications of the current channel while it is visible.
 */
export function NetworkIndicator() {
    const {dispatch, getState} = useStore();
    const userId = useSelector(getCurrentUserId);
    const channelId = useSelector(getVisibleChannelId);
    const isDeviceOnline = useSyncExternalStore(onNetworkChange, isOnline);
    const isConnected = useIsConnected(isDeviceOnline);
    useEffect(() => {
        // The user may have been signed out since the rendering.
        const isSignedIn = userId !== '' && userId === getCurrentUserId(getState());
        return isSignedIn ? keepConnected(dispatch) : undefined;
    }, [dispatch, getState, userId]);
    useEffect(() => {
        const timer = setTimeout(() => dispatch(clearChannelNotifications(channelId)), CLEAR_DELAY_MS);
        return () => clearTimeout(timer);
    }, [dispatch, channelId]);

    const state = isConnected ? 'connected' : 'connecting';
    const id = `mobile.offlineIndicator.${isDeviceOnline ? state : 'offline'}` as const;
    const text = useText()(id);
    const announcedId = useRef<typeof id>('mobile.offlineIndicator.connected');
    // The bar itself can't be a live region, as it is inert when its text becomes "Connected".
    useEffect(() => {
        if (id !== announcedId.current) {
            announcedId.current = id;
            announce(text);
        }
    }, [id, text]);
    return (
        <IndicatorBar
            isVisible={!isConnected}
            className={isConnected ? 'banner-good' : undefined}
            testID="network_indicator"
        >
            <span className={styles.text}>{text}</span>
            {isDeviceOnline && (
                <span>{isConnected ? <OrvicIcon name="check" /> : <LoadingSpinner size="small" />}</span>
            )}
        </IndicatorBar>
    );
}
