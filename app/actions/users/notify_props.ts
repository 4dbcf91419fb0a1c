import {inTurn} from '@/actions/in_turn';
import type {AsyncAction} from '@/actions/server_call';
import {getNotificationProps} from '@/model/users/notify_props';
import type {UserNotifyProps} from '@/model/users/types';
import {getCurrentUser} from '@/store/selectors/current';
import {updateMe} from './own_profile';

/** The message after a failed save. */
export const SAVE_FAILED = {
    title: 'mobile.notification_settings.save_failed_title',
    text: 'mobile.notification_settings.save_failed_description',
} as const;

const patchNotifyProps =
    (patch: UserNotifyProps): AsyncAction<unknown> =>
    async (dispatch, getState) => {
        const stored = getNotificationProps(getCurrentUser(getState()));
        return dispatch(updateMe({notify_props: {...stored, ...patch}}));
    };

/**
 * Saves changed notification settings. The server replaces the whole record, so each change waits for the one before and
 * starts from its result.
 */
export const saveNotifyProps =
    (patch: UserNotifyProps): AsyncAction<unknown> =>
    async (dispatch, _getState, {tell}) => {
        const result = await dispatch(inTurn('notify_props', patchNotifyProps(patch)));
        if (result.error) {
            tell(SAVE_FAILED);
        }
        return result;
    };
