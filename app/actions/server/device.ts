import {getItem, setItem} from '@platform/app_storage';
import {allowNotifications, subscribeToPush} from '@platform/push';
import {serverCall} from '@/actions/frame';
import {DeviceTypes} from '@/model/device';
import {getConfig} from '@/store/selectors/config';
import type {Thunk} from '@/store/store';

export const connection =
    (online?: boolean): Thunk =>
    (dispatch, getState) => {
        if (online !== undefined && online !== getState().device.connection) {
            dispatch({type: 'CONNECTION_CHANGED', data: online});
        }
    };

const SETTING = DeviceTypes.PERMANENT_SIDEBAR_SETTINGS;

/** A tablet shows the channel list beside the content until its user chooses otherwise. */
export async function setupPermanentSidebar(): Promise<void> {
    if (!DeviceTypes.IS_TABLET) {
        return;
    }
    try {
        if ((await getItem(SETTING)) === null) {
            await setItem(SETTING, 'true');
        }
    } catch {
        // The app starts without the setting: a browser can forbid the page its storage.
    }
}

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
