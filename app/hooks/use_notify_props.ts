import {saveNotifyProps} from '@/actions/users/notify_props';
import {getNotificationProps} from '@/model/users/notify_props';
import type {UserNotifyProps} from '@/model/users/types';
import {useDispatch, useSelector} from '@/store/react';
import {getCurrentUser} from '@/store/selectors/current';
import {useOptimisticValue} from './use_optimistic_value';

/**
 * Returns the user's notification settings and a function that changes and saves some of them. If saving fails, an
 * alert appears and the stored settings return.
 */
export function useNotifyProps(): [UserNotifyProps, (patch: UserNotifyProps) => void] {
    const dispatch = useDispatch();
    const stored = getNotificationProps(useSelector(getCurrentUser));
    const [chosen, choose] = useOptimisticValue<UserNotifyProps>(
        {},
        patch => dispatch(saveNotifyProps(patch)),
        () => undefined,
    );
    const shown = {...stored, ...chosen};
    const change = (patch: UserNotifyProps) => {
        const names = Object.keys(patch) as Array<keyof UserNotifyProps>;
        if (names.some(name => shown[name] !== patch[name])) {
            choose({...chosen, ...patch});
        }
    };
    return [shown, change];
}
