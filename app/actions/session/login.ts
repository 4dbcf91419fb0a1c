import {deleteSharesOfNobody} from '@platform/shared_content';
import {getDataRetentionPolicy} from '@/actions/server/data_retention';
import {askForNotifications} from '@/actions/server/device';
import {type AsyncAction, IF_LOST, withRetry} from '@/actions/server_call';
import {autoUpdateTimezone} from '@/actions/users/timezones';
import type {Client} from '@/client/client';
import {getDeviceTimezone} from '@/model/users/timezone';
import type {UserRecord} from '@/model/users/types';
import {getCurrentUserId} from '@/store/selectors/current';
import {isTimezoneEnabled} from '@/store/selectors/settings/timezone';
import type {Thunk} from '@/store/store';
import {setDeepLinkURL} from './app_state';
import {forgetLink, getKeptLink} from './kept_link';
import {type LoginPayload, loadMe} from './load_me';
import {endSession, finishLogout} from './logout';

/*
 * This folder handles the session from login to logout. This file logs a user in, load_me.ts loads the user's data,
 * logout.ts ends the session, and remove_user_data.ts removes everything from the device.
 */

/** Opens the link for which the user had to sign in. */
const openKeptLink =
    (userId: string): Thunk =>
    dispatch => {
        const url = getKeptLink(userId);
        forgetLink();
        if (url) {
            dispatch(setDeepLinkURL(url));
        }
    };

/** Stores the session on the device, and starts the requests that the main screen need not wait for. */
export const completeLogin =
    (user: UserRecord, deviceToken: string): Thunk<Promise<void>> =>
    async (dispatch, getState, {client, credentials, events}) => {
        dispatch(openKeptLink(user.id));
        // Before the event, which reloads the share pages in other tabs: they close if their share is deleted.
        await deleteSharesOfNobody().catch(() => undefined);
        await credentials.setAppCredentials(deviceToken, user.id, client.getToken(), client.getUrl());
        events.emit('signed_in');
        if (isTimezoneEnabled(getState())) {
            dispatch(autoUpdateTimezone(getDeviceTimezone()));
        }
        dispatch(getDataRetentionPolicy());
        // The browser's question takes the keyboard. If it came later, it could interrupt the user's writing.
        dispatch(askForNotifications());
    };

/**
 * Loads the user of the client's new session, or takes the given one, and completes the login. If `signal` is aborted
 * before the user is loaded, ends the session.
 */
export const openSession =
    (user?: UserRecord, signal?: AbortSignal): AsyncAction<LoginPayload> =>
    async (dispatch, getState) => {
        const {deviceToken} = getState().entities.general;
        const leave = () => getCurrentUserId(getState()) || dispatch(endSession());
        signal?.addEventListener('abort', leave);
        // The user would have to sign in again because of one lost answer.
        const result = await dispatch(withRetry(loadMe(user), IF_LOST));
        signal?.removeEventListener('abort', leave);
        if (result.data) {
            await dispatch(completeLogin(result.data.user, deviceToken));
        }
        return result;
    };

/**
 * Completes a single sign-on: loads the user's data and stores the session. Call it when the client has the token of
 * the new session.
 */
export const ssoLogin = (signal?: AbortSignal) => openSession(undefined, signal);

/** Runs a login request, loads the data of the user, and stores the session. */
export const signIn =
    (
        call: (client: Client, deviceToken: string) => Promise<UserRecord>,
        signal?: AbortSignal,
    ): AsyncAction<LoginPayload> =>
    async (dispatch, getState, {client}) => {
        await dispatch(finishLogout());
        try {
            const user = await call(client, getState().entities.general.deviceToken);
            await client.setCSRFFromCookie(client.getUrl());
            return dispatch(openSession(user, signal));
        } catch (error) {
            return {error};
        }
    };

/**
 * Logs a user in, loads the user's data and stores the session. `loginId` is the username or email address. With
 * `ldapOnly`, only LDAP accounts are accepted. Aborting `signal` stops the login.
 */
export const login = (loginId: string, password: string, mfaToken?: string, ldapOnly = false, signal?: AbortSignal) =>
    signIn((client, deviceId) => client.login(loginId, password, {mfaToken, deviceId, ldapOnly, signal}), signal);
