import {currentAppState} from '@platform/app_state';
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

/** The settings that the user types. */
const TYPED_SETTINGS = ['auto_responder_message', 'mention_keys'] as const;
type TypedSetting = (typeof TYPED_SETTINGS)[number];

/** The id under which the device keeps a typed setting that could not replace the stored one. */
const formOf = (name: TypedSetting, user?: UserRecord | null) => `${name} ${getNotificationProps(user)[name] ?? ''}`;

/** Returns a typed setting that could not be saved, unless another device has saved one since. */
export const getUnsavedSetting = (state: GlobalState, name: TypedSetting): string | undefined =>
    state.views.formTexts[formOf(name, getCurrentUser(state))]?.message;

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

const QUEUE = 'notify_props';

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
        const typed = TYPED_SETTINGS.filter(name => name in patch);
        // The device keeps the texts until the server has them, because the browser may close the app before.
        for (const name of typed) {
            dispatch({type: 'FORM_TEXTS_CHANGED', formId: formOf(name, user), texts: {message: patch[name] ?? ''}});
        }
        const result = await dispatch(
            updateOptimistically(
                withNotifyProps(user, patch),
                patchNotifyProps(patch),
                () => restoreNotifyProps(getNotificationProps(user), patch),
                QUEUE,
            ),
        );
        if (result.error) {
            tell(SAVE_FAILED);
            return result;
        }
        for (const name of typed) {
            dispatch({type: 'FORM_TEXTS_CHANGED', formId: formOf(name, user)});
        }
        return result;
    };

/** Saves how often the server sends emails: the interval in seconds, or "0" for never. Tells the user if that fails. */
export const saveEmailInterval = (interval: string): AsyncAction<unknown> =>
    runInQueue('email_interval', async (dispatch, getState, {tell}) => {
        const userId = getCurrentUserId(getState());
        const isOn = interval !== String(INTERVAL_NEVER);
        const preference = buildPreference(CATEGORY_NOTIFICATIONS, userId, EMAIL_INTERVAL, interval);
        const saveInterval = savePreferences(userId, [preference]);
        const saveFlag = runInQueue(QUEUE, patchNotifyProps({email: String(isOn)}));

        // If the second request fails, emails must not be on with an interval that the user hasn't chosen.
        const [first, last] = isOn ? [saveInterval, saveFlag] : [saveFlag, saveInterval];
        const {error} = await dispatch(first);
        const result = error ? {error} : await dispatch(last);
        if (result.error) {
            tell(SAVE_FAILED);
        }
        return result;
    });
