import type {AsyncAction} from '@/actions/frame';
import {inTurn} from '@/actions/in_turn';
import {getNotificationProps} from '@/model/users/notify_props';
import type {UserNotifyProps} from '@/model/users/types';
import {getCurrentUser} from '@/store/selectors/current';
import {updateMe} from './own_profile';

/** Nothing of what the user chose was kept. */
export const SAVE_FAILED = {
    title: 'mobile.notification_settings.save_failed_title',
    text: 'mobile.notification_settings.save_failed_description',
} as const;

const change =
    (patch: UserNotifyProps): AsyncAction<unknown> =>
    async (dispatch, getState) => {
        const stored = getNotificationProps(getCurrentUser(getState()));
        return dispatch(updateMe({notify_props: {...stored, ...patch}}));
    };

/**
 * Changes what the user is told of. The server takes the record whole, so each change waits for the one before and builds
 * on what came of it.
 */
export const saveNotifyProps =
    (patch: UserNotifyProps): AsyncAction<unknown> =>
    async (dispatch, _getState, {tell}) => {
        const result = await dispatch(inTurn('notify_props', change(patch)));
        if (result.error) {
            tell(SAVE_FAILED);
        }
        return result;
    };
