import {allowNotifications, subscribeToPush} from '@platform/push';
import {serverCall} from '@/actions/frame';
import {getConfig} from '@/store/selectors/config';
import type {Thunk} from '@/store/store';

export const connection =
    (online?: boolean): Thunk =>
    (dispatch, getState) => {
        if (online !== undefined && online !== getState().device.connection) {
            dispatch({type: 'CONNECTION_CHANGED', data: online});
        }
    };

/** Tells the server how to reach this device while the app is closed, once the user has allowed it. */
export const registerForPush = (): Thunk<Promise<void>> => async (dispatch, getState) => {
    const {WebPushPublicKey} = getConfig(getState());
    const token = WebPushPublicKey && (await subscribeToPush(WebPushPublicKey).catch(() => undefined));
    if (token && token !== getState().entities.general.deviceToken) {
        dispatch({type: 'RECEIVED_APP_DEVICE_TOKEN', data: token});
        await dispatch(serverCall(client => client.attachDevice(token)));
    }
};

/** For a moment that shows what notifications are for. The browser puts the question to the user once. */
export const askForNotifications = (): Thunk<Promise<void>> => async (dispatch, getState) => {
    const {SendPushNotifications, WebPushPublicKey} = getConfig(getState());
    if (SendPushNotifications === 'true' && WebPushPublicKey && (await allowNotifications())) {
        await dispatch(registerForPush());
    }
};
