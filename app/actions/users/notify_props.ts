import {currentAppState} from '@platform/app_state';
import {getItem, removeItem, setItem} from '@platform/app_storage';
import {updateOptimistically} from '@/actions/optimistic_update';
import {runInQueue} from '@/actions/run_in_queue';
import {type AsyncAction, callServer} from '@/actions/server_call';
import {Preferences} from '@/model/settings/preferences';
import {getNotificationProps} from '@/model/users/notify_props';
import type {UserNotifyProps, UserRecord} from '@/model/users/types';
import type {ActionOf} from '@/store/actions';
import {getCurrentUser, getCurrentUserId} from '@/store/selectors/current';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import {parseJson} from '@/utils/json';
import {type ById, getChanges} from '@/utils/records';
import {updateMe} from './own_profile';
import {buildPreference, savePreferences} from './preferences';

const {CATEGORY_NOTIFICATIONS, EMAIL_INTERVAL, INTERVAL_NEVER} = Preferences;

/** The message after a failed save. */
const SAVE_FAILED = {
    title: 'mobile.notification_settings.save_failed_title',
    text: 'mobile.notification_settings.save_failed_description',
} as const;

/**
 * Changes the server's current settings: right after its start, this device may not know what another one has changed. In
 * the background, it changes those that it knows, because the browser may stop the page before a second request.
 */
const patchNotifyProps =
    (patch: UserNotifyProps): AsyncAction<unknown> =>
    async (dispatch, getState) => {
        const isHidden = currentAppState() === 'background';
        const {data: user, error} = isHidden
            ? {data: getCurrentUser(getState())}
            : await dispatch(callServer(client => client.getMe(), {report: false}));
        return error ? {error} : dispatch(updateMe({notify_props: {...getNotificationProps(user), ...patch}}));
    };

const withNotifyProps = (user: UserRecord, patch: UserNotifyProps): ActionOf<'RECEIVED_ME'> => ({
    type: 'RECEIVED_ME',
    data: {...user, notify_props: {...getNotificationProps(user), ...patch}},
});

/** The id under which the device keeps a text of automatic replies that could not replace the stored one. */
const autoReplyFormOf = (user?: UserRecord | null) =>
    `auto_responder ${getNotificationProps(user).auto_responder_message ?? ''}`;

/** Returns the text of automatic replies that could not be saved, unless another device has saved one since. */
export const getUnsavedAutoReply = (state: GlobalState): string | undefined =>
    state.views.formTexts[autoReplyFormOf(getCurrentUser(state))]?.message;

/** Restores the former settings, except for those that have changed again since. */
const restoreNotifyProps =
    (former: UserNotifyProps, patch: UserNotifyProps): Thunk =>
    (dispatch, getState) => {
        const user = getCurrentUser(getState());
        const current = getNotificationProps(user);
        const names = (Object.keys(patch) as Array<keyof UserNotifyProps>).filter(
            name => current[name] === patch[name],
        );
        if (user) {
            dispatch(withNotifyProps(user, Object.fromEntries(names.map(name => [name, former[name]]))));
        }
    };

/** The changed settings by name, with the values that they had before. */
type KeptNotifyProps = ById<{value: string; former?: string}>;

const getKeptKey = (state: GlobalState) => `kept notification settings of ${getCurrentUserId(state)}`;

const getStoredProps = (state: GlobalState): ById<string | undefined> => ({
    ...getNotificationProps(getCurrentUser(state)),
});

/** Stores changes on the device until the server has answered, because the browser may close a hidden page before. */
export const keepNotifyProps =
    (patch: UserNotifyProps): Thunk =>
    (_dispatch, getState) => {
        const stored = getStoredProps(getState());
        const changes = Object.entries(getChanges(patch, stored));
        if (changes.length) {
            const kept: KeptNotifyProps = Object.fromEntries(
                changes.map(([name, value]) => [name, {value, former: stored[name]}]),
            );
            setItem(getKeptKey(getState()), JSON.stringify(kept)).catch(() => undefined);
        }
    };

const forgetKeptNotifyProps = (): Thunk => (_dispatch, getState) => {
    removeItem(getKeptKey(getState())).catch(() => undefined);
};

/**
 * Optimistic update: changes the notification settings at once, as their screen may open again before the server
 * answers. Restores the old ones and tells the user if the request fails. The server replaces the whole record, so each
 * change waits for the one before and starts from its result.
 */
export const saveNotifyProps =
    (patch: UserNotifyProps): AsyncAction<unknown> =>
    async (dispatch, getState, {tell}) => {
        const user = getCurrentUser(getState());
        if (!user) {
            return {error: new Error('Nobody is signed in.')};
        }
        dispatch(keepNotifyProps(patch));
        const result = await dispatch(
            updateOptimistically(
                withNotifyProps(user, patch),
                patchNotifyProps(patch),
                () => restoreNotifyProps(getNotificationProps(user), patch),
                'notify_props',
            ),
        );
        dispatch(forgetKeptNotifyProps());
        const message = patch.auto_responder_message;
        if (message) {
            dispatch({
                type: 'FORM_TEXTS_CHANGED',
                formId: autoReplyFormOf(user),
                texts: result.error ? {message} : undefined,
            });
        }
        if (result.error) {
            tell(SAVE_FAILED);
        }
        return result;
    };

/**
 * Saves the changes that `keepNotifyProps` has kept when the app was closed. Call it after the user is loaded: settings that
 * another device has changed since then stay.
 */
export const saveKeptNotifyProps = (): Thunk<Promise<void>> => async (dispatch, getState) => {
    const kept = parseJson<KeptNotifyProps>((await getItem(getKeptKey(getState())).catch(() => null)) ?? '');
    if (kept) {
        dispatch(forgetKeptNotifyProps());
        const stored = getStoredProps(getState());
        const patch = Object.entries(kept).filter(([name, {former}]) => former === stored[name]);
        if (patch.length) {
            await dispatch(saveNotifyProps(Object.fromEntries(patch.map(([name, {value}]) => [name, value]))));
        }
    }
};

/** Saves how often the server sends emails: the interval in seconds, or "0" for never. Tells the user if that fails. */
export const saveEmailInterval = (interval: string): AsyncAction<unknown> =>
    runInQueue('email_interval', async (dispatch, getState, {tell}) => {
        const userId = getCurrentUserId(getState());
        const isOn = interval !== String(INTERVAL_NEVER);
        const preference = buildPreference(CATEGORY_NOTIFICATIONS, userId, EMAIL_INTERVAL, interval);
        const saveInterval = savePreferences(userId, [preference]);
        const saveFlag = runInQueue('notify_props', patchNotifyProps({email: String(isOn)}));

        // If the second request fails, emails must not be on with an interval that the user hasn't chosen.
        const [first, last] = isOn ? [saveInterval, saveFlag] : [saveFlag, saveInterval];
        const {error} = await dispatch(first);
        const result = error ? {error} : await dispatch(last);
        if (result.error) {
            tell(SAVE_FAILED);
        }
        return result;
    });
