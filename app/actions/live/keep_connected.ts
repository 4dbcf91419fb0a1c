import {currentAppState, onAppStateChange} from '@platform/app_state';
import {isOnline, onNetworkChange} from '@platform/network';
import {keepUnseen} from '@/actions/channels/keep_unseen';
import {markChannelViewedAndReadOnReconnect} from '@/actions/channels/mark_channel_read';
import {clearChannelNotifications} from '@/actions/notifications/clear_notifications';
import {checkConnection} from '@/actions/server/check_connection';
import {
    setCurrentUserStatusOffline,
    startPeriodicStatusUpdates,
    stopPeriodicStatusUpdates,
} from '@/actions/users/statuses';
import {perServices} from '@/services';
import {getCurrentChannelId, getCurrentUserId} from '@/store/selectors/current';
import {getVisibleChannelId} from '@/store/selectors/threads';
import type {AppDispatch, Thunk} from '@/store/store';
import {close as closeWebSocket} from './close_connection';
import {init as initWebSocket} from './connection';

/** After more failed connections in a row, the app reconnects only when the server responds to a ping. */
const MAX_FAILURES = 3;
const PING_INTERVAL_MS = 5000;
/** A lost connection is noticed after one to two intervals. Also allows for answers on a very slow line. */
const CHECK_INTERVAL_MS = 20_000;
/** The time from opening the app until the current channel is marked as read. */
const READ_DELAY_MS = 2000;

const disconnect = (): Thunk => (dispatch, getState) => {
    dispatch(stopPeriodicStatusUpdates());
    // Signing out has closed the connection already.
    if (getCurrentUserId(getState())) {
        dispatch(closeWebSocket(true));
        dispatch(setCurrentUserStatusOffline());
    }
};

/** False as soon as the user signs out. The store keeps the user until everything is removed from the device. */
const hasSession =
    (): Thunk<boolean> =>
    (_dispatch, _getState, {client}) =>
        client.getToken() !== '';

const checkWebSocket =
    (): Thunk =>
    (_dispatch, _getState, {webSocket}) =>
        webSocket.checkAlive();

const markCurrentChannelRead = (): Thunk => (dispatch, getState) => {
    const channelId = getVisibleChannelId(getState());
    if (channelId) {
        dispatch(clearChannelNotifications(channelId));
        // Without a connection, posts may be missing. They mark the channel as read when they are loaded.
        if (getState().websocket.connected) {
            dispatch(markChannelViewedAndReadOnReconnect(channelId));
        }
    }
};

const keepUnseenInCurrentChannel = (): Thunk => (dispatch, getState) =>
    dispatch(keepUnseen(getCurrentChannelId(getState())));

/** Connects whenever the app is in the foreground and online. Returns a function that stops this. */
function followDevice(dispatch: AppDispatch): () => void {
    let isWanted = false;
    let pings: ReturnType<typeof setInterval> | undefined;
    let reading: ReturnType<typeof setTimeout> | undefined;

    const connect = () => {
        clearInterval(pings);
        if (!dispatch(hasSession())) {
            return;
        }
        dispatch(
            initWebSocket({forceConnection: true, onClose: failures => failures > MAX_FAILURES && waitForServer()}),
        );
        dispatch(startPeriodicStatusUpdates(true));
    };
    const waitForServer = () => {
        dispatch(disconnect());
        pings = setInterval(async () => {
            const {serverReachable} = await dispatch(checkConnection());
            if (serverReachable && isWanted) {
                connect();
            }
        }, PING_INTERVAL_MS);
    };
    const update = () => {
        const wasWanted = isWanted;
        isWanted = currentAppState() === 'active' && isOnline();
        if (isWanted && !wasWanted) {
            connect();
        } else if (wasWanted && !isWanted) {
            clearInterval(pings);
            dispatch(disconnect());
        }
    };
    const stops = [
        onNetworkChange(update),
        onAppStateChange(state => {
            update();
            clearTimeout(reading);
            if (state === 'active') {
                reading = setTimeout(() => dispatch(markCurrentChannelRead()), READ_DELAY_MS);
            } else {
                dispatch(keepUnseenInCurrentChannel());
            }
        }),
    ];
    const checks = setInterval(() => dispatch(checkWebSocket()), CHECK_INTERVAL_MS);
    update();
    return () => {
        isWanted = false;
        clearInterval(checks);
        clearInterval(pings);
        clearTimeout(reading);
        for (const stop of stops) {
            stop();
        }
    };
}

const getConnection = perServices('kept connection', () => ({users: 0, stop: () => {}}));

/**
 * Keeps the signed-in user connected to the server's events while the app is in the foreground and online. Meanwhile
 * polls statuses, and marks the current channel as read when the user returns to the app. Returns a function that ends
 * this. Main screens that replace each other overlap and can close in any order, so only the last one disconnects.
 */
export function keepConnected(dispatch: AppDispatch): () => void {
    const connection = dispatch((_dispatch, _getState, services) => getConnection(services));
    connection.users++;
    connection.stop();
    connection.stop = followDevice(dispatch);
    return () => {
        connection.users--;
        if (!connection.users) {
            connection.stop();
            dispatch(disconnect());
        }
    };
}
