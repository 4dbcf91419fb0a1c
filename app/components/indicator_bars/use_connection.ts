import {currentAppState, onAppStateChange} from '@platform/app_state';
import {isOnline as isDeviceOnline, onNetworkChange} from '@platform/network';
import {useEffect, useEffectEvent, useState, useSyncExternalStore} from 'react';
import {markChannelViewedAndReadOnReconnect} from '@/actions/channels/mark_channel_read';
import {close} from '@/actions/live/close';
import {init} from '@/actions/live/connection';
import {clearChannelNotifications} from '@/actions/notifications/clear_notifications';
import {checkConnection} from '@/actions/server/check_connection';
import {
    setCurrentUserStatusOffline,
    startPeriodicStatusUpdates,
    stopPeriodicStatusUpdates,
} from '@/actions/users/statuses';
import {useDidUpdate} from '@/hooks/use_did_update';
import {RequestStatus} from '@/model/requests';
import {perServices} from '@/services';
import {useDispatch, useSelector} from '@/store/react';
import {getCurrentChannelId, getCurrentUserId} from '@/store/selectors/current';
import type {Thunk} from '@/store/store';

/** A line that breaks once comes back before anybody has to know. */
const FAILURES_TO_TELL = 2;
/** After more in a row, the server is asked whether it is there before it gets another connection. */
const MOST_FAILURES = 3;
const PROBE_INTERVAL = 5000;
/** The user has seen what is in the channel. */
const VIEWED_AFTER = {return: 2000, switch: 1500};

/** A screen that takes another's place is there before that one has left. */
const holdersOf = perServices(() => ({count: 0}));

const connect = (): Thunk => (dispatch, _getState, services) => {
    holdersOf(services).count += 1;
    dispatch(init({forceConnection: true}));
    dispatch(startPeriodicStatusUpdates(true));
};

const disconnect = (): Thunk => (dispatch, getState, services) => {
    const holders = holdersOf(services);
    holders.count -= 1;
    if (holders.count) {
        return;
    }
    dispatch(stopPeriodicStatusUpdates());
    // Signing out has closed the connection already.
    if (getCurrentUserId(getState())) {
        dispatch(close(true));
        dispatch(setCurrentUserStatusOffline());
    }
};

/** What the user sees is read, and no notification has to tell of it any more. */
function useViewing(isActive: boolean): void {
    const dispatch = useDispatch();
    const channelId = useSelector(getCurrentChannelId);
    const markViewed = useEffectEvent(() => {
        if (channelId) {
            dispatch(clearChannelNotifications(channelId));
            dispatch(markChannelViewedAndReadOnReconnect(channelId));
        }
    });
    useDidUpdate(() => {
        const timer = isActive ? setTimeout(() => markViewed(), VIEWED_AFTER.return) : undefined;
        return () => clearTimeout(timer);
    }, [isActive]);
    useEffect(() => {
        const timer = setTimeout(() => dispatch(clearChannelNotifications(channelId)), VIEWED_AFTER.switch);
        return () => clearTimeout(timer);
    }, [dispatch, channelId]);
}

/**
 * Keeps the app connected to the server's events while it is in the foreground and has a network. This alone connects
 * and disconnects. Every screen that a user can stay on without another below it has one.
 */
export function useConnection(): {isOnline: boolean; isConnected: boolean} {
    const dispatch = useDispatch();
    const hasUser = useSelector(getCurrentUserId) !== '';
    const isActive = useSyncExternalStore(onAppStateChange, currentAppState) === 'active';
    const isOnline = useSyncExternalStore(onNetworkChange, isDeviceOnline);
    const {status, error} = useSelector(state => state.requests.general.websocket);
    const failures = Number(error ?? 0);
    const [isConnected, setConnected] = useState(true);
    const [isServerLost, setServerLost] = useState(false);
    const isWanted = hasUser && isActive && isOnline;
    useViewing(isActive);

    useEffect(() => {
        if (!isWanted || isServerLost) {
            return undefined;
        }
        dispatch(connect());
        return () => dispatch(disconnect());
    }, [dispatch, isWanted, isServerLost]);

    useEffect(() => {
        if (status === RequestStatus.SUCCESS) {
            setConnected(true);
        } else if (!isOnline || failures >= FAILURES_TO_TELL) {
            setConnected(false);
        }
        if (failures > MOST_FAILURES) {
            setServerLost(true);
        }
    }, [status, failures, isOnline]);

    useEffect(() => {
        if (!isServerLost) {
            return undefined;
        }
        const findServer = async () => setServerLost(!(await dispatch(checkConnection())));
        if (!isWanted) {
            // Whoever comes back gets a connection at once.
            setServerLost(false);
            return undefined;
        }
        const timer = setInterval(findServer, PROBE_INTERVAL);
        return () => clearInterval(timer);
    }, [dispatch, isWanted, isServerLost]);

    return {isOnline, isConnected};
}
