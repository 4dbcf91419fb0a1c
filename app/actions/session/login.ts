import type {AsyncAction} from '@/actions/frame';
import {getDataRetentionPolicy} from '@/actions/server/data_retention';
import {autoUpdateTimezone} from '@/actions/users/timezones';
import {getDeviceTimezone} from '@/model/users/timezone';
import type {UserRecord} from '@/model/users/types';
import {isTimezoneEnabled} from '@/store/selectors/settings/timezone';
import type {Thunk} from '@/store/store';
import {type LoginPayload, loadMe} from './load_me';

/** Lets the session outlast the program, and starts what the main screen need not wait for. */
const completeLogin =
    (user: UserRecord, deviceToken: string): Thunk<Promise<void>> =>
    async (dispatch, getState, {client, credentials}) => {
        await credentials.setAppCredentials(deviceToken, user.id, client.getToken(), client.getUrl());
        if (isTimezoneEnabled(getState())) {
            dispatch(autoUpdateTimezone(getDeviceTimezone()));
        }
        dispatch(getDataRetentionPolicy());
    };

/** Enters with the session that the client has by now. */
const enter =
    (user?: UserRecord): AsyncAction<LoginPayload> =>
    async (dispatch, getState) => {
        const {deviceToken} = getState().entities.general;
        const result = await dispatch(loadMe(user));
        if (result.data) {
            await dispatch(completeLogin(result.data.user, deviceToken));
        }
        return result;
    };

export const ssoLogin = () => enter();

export const login =
    (loginId: string, password: string, mfaToken?: string, ldapOnly = false): AsyncAction<LoginPayload> =>
    async (dispatch, getState, {client}) => {
        const {deviceToken} = getState().entities.general;
        try {
            const user = await client.login(loginId, password, mfaToken, deviceToken, ldapOnly);
            await client.setCSRFFromCookie(client.getUrl());
            return dispatch(enter(user));
        } catch (error) {
            return {error};
        }
    };
