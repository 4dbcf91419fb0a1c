import {allowNotifications, subscribeToPush} from '@platform/push';
import {callServer} from '@/actions/server_call';
import type {ActionOf} from '@/store/actions';
import {getConfig} from '@/store/selectors/config';
import type {Thunk} from '@/store/store';

export const connection =
    (online?: boolean): Thunk =>
    (dispatch, getState) => {
        if (online !== undefined && online !== getState().device.connection) {
            dispatch({type: 'CONNECTION_CHANGED', data: online});
        }
    };

export const setDeviceToken = (token: string): ActionOf<'RECEIVED_APP_DEVICE_TOKEN'> => ({
    type: 'RECEIVED_APP_DEVICE_TOKEN',
    data: token,
});

/** Registers this device for push messages once the user has allowed notifications. */
export const registerForPush = (): Thunk<Promise<void>> => async (dispatch, getState) => {
    const {WebPushPublicKey} = getConfig(getState());
    const token = WebPushPublicKey && (await subscribeToPush(WebPushPublicKey).catch(() => undefined));
    if (token && token !== getState().entities.general.deviceToken) {
        dispatch(setDeviceToken(token));
        await dispatch(callServer(client => client.attachDevice(token)));
    }
};

/** Asks the user to allow notifications. Browsers show the question only once, so it needs a moment when its use is clear. */
export const askForNotifications = (): Thunk<Promise<void>> => async (dispatch, getState) => {
    const {SendPushNotifications, WebPushPublicKey} = getConfig(getState());
    if (SendPushNotifications === 'true' && WebPushPublicKey && (await allowNotifications())) {
        await dispatch(registerForPush());
    }
};
