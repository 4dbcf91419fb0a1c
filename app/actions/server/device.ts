import {getItem, setItem} from '@platform/app_storage';
import {isTablet} from '@platform/device';
import {requestNotificationPermission, subscribeToPush} from '@platform/push';
import {callServer, withRetry} from '@/actions/server_call';
import {untilAnswered} from '@/actions/until_answered';
import {DeviceTypes, type Orientation} from '@/model/device';
import type {ActionOf} from '@/store/actions';
import {getConfig} from '@/store/selectors/config';
import type {Thunk} from '@/store/store';

/** Stores whether the device is online. Undefined changes nothing. */
export const connection =
    (online?: boolean): Thunk =>
    (dispatch, getState) => {
        if (online !== undefined && online !== getState().device.connection) {
            dispatch({type: 'CONNECTION_CHANGED', data: online});
        }
    };

/** Stores the token with which the server can send notifications to this device. */
export const setDeviceToken = (token: string): ActionOf<'RECEIVED_APP_DEVICE_TOKEN'> => ({
    type: 'RECEIVED_APP_DEVICE_TOKEN',
    data: token,
});

export const setDeviceDimensions = (height: number, width: number): ActionOf<'DEVICE_DIMENSIONS_CHANGED'> => ({
    type: 'DEVICE_DIMENSIONS_CHANGED',
    data: {deviceHeight: height, deviceWidth: width},
});

export const setDeviceOrientation = (orientation: Orientation): ActionOf<'DEVICE_ORIENTATION_CHANGED'> => ({
    type: 'DEVICE_ORIENTATION_CHANGED',
    data: orientation,
});

export const setDeviceTimezone = (timezone: string): ActionOf<'DEVICE_TIMEZONE_CHANGED'> => ({
    type: 'DEVICE_TIMEZONE_CHANGED',
    data: timezone,
});

export const setDeviceAsTablet = (): ActionOf<'DEVICE_TYPE_CHANGED'> => ({type: 'DEVICE_TYPE_CHANGED', data: true});

const {PERMANENT_SIDEBAR_SETTINGS} = DeviceTypes;

/**
 * On a tablet, loads the stored choice of whether the channel sidebar stays beside the channel. By default, it does.
 * Does nothing on a phone.
 */
export const setupPermanentSidebar = (): Thunk<Promise<void>> => async dispatch => {
    if (isTablet()) {
        const stored = await getItem(PERMANENT_SIDEBAR_SETTINGS).catch(() => null);
        if (stored === null) {
            dispatch(savePermanentSidebar(true));
        } else {
            dispatch({type: 'PERMANENT_SIDEBAR_CHANGED', data: stored === 'true'});
        }
    }
};

/** Stores on the device whether the channel sidebar stays beside the channel. */
export const savePermanentSidebar =
    (isOn: boolean): Thunk =>
    dispatch => {
        dispatch({type: 'PERMANENT_SIDEBAR_CHANGED', data: isOn});
        // A browser without storage shows the sidebar all the same.
        setItem(PERMANENT_SIDEBAR_SETTINGS, String(isOn)).catch(() => undefined);
    };

/** Gives the server a new device token, with which it can send notifications. */
const onRemoteNotificationsRegistered =
    (token: string): Thunk<Promise<void>> =>
    async (dispatch, getState) => {
        if (token !== getState().entities.general.deviceToken) {
            dispatch(setDeviceToken(token));
            await dispatch(
                withRetry(
                    callServer(client => client.attachDevice(token)),
                    untilAnswered(),
                ),
            );
        }
    };

/** Registers this device for push messages. Does nothing unless the user has allowed notifications. */
export const registerForPush = (): Thunk<Promise<void>> => async (dispatch, getState) => {
    const {WebPushPublicKey} = getConfig(getState());
    const {deviceToken} = getState().entities.general;
    // Without a token, an existing subscription belongs to a user who has signed out.
    const token = WebPushPublicKey && (await subscribeToPush(WebPushPublicKey, !deviceToken).catch(() => undefined));
    if (token) {
        await dispatch(onRemoteNotificationsRegistered(token));
    }
};

/** If the server sends notifications, asks the user to allow them. Then registers this device if they are allowed. */
export const askForNotifications = (): Thunk<Promise<void>> => async (dispatch, getState) => {
    const {SendPushNotifications, WebPushPublicKey} = getConfig(getState());
    if (SendPushNotifications === 'true' && WebPushPublicKey) {
        await requestNotificationPermission();
    }
    await dispatch(registerForPush());
};
