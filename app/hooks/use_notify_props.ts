import {saveNotifyProps} from '@/actions/users/notify_props';
import {getNotificationProps} from '@/model/users/notify_props';
import type {UserNotifyProps} from '@/model/users/types';
import {useDispatch, useSelector} from '@/store/react';
import {getCurrentUser} from '@/store/selectors/current';
import {useChoice} from './use_choice';

/** What the user is told of, with the way to change some of it. A refusal is told by itself. */
export function useNotifyProps(): [UserNotifyProps, (patch: UserNotifyProps) => void] {
    const dispatch = useDispatch();
    const stored = getNotificationProps(useSelector(getCurrentUser));
    const [chosen, choose] = useChoice<UserNotifyProps>(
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
