import {useEffect, useState} from 'react';
import type {UserCustomStatus} from '@/model/users/types';
import {useSelector} from '@/store/react';
import {isCustomStatusEnabled, isCustomStatusExpired, makeGetCustomStatus} from '@/store/selectors/users/custom_status';

/** Browsers call back at once for longer waits. */
const LONGEST_WAIT = 2 ** 31 - 1;

/** The custom status of a user, or of the signed-in one, until the moment at which it ends. */
export function useCustomStatus(userId?: string): UserCustomStatus | undefined {
    const [getCustomStatus] = useState(makeGetCustomStatus);
    const status = useSelector(state => (isCustomStatusEnabled(state) ? getCustomStatus(state, userId) : undefined));
    const isExpired = useSelector(state => isCustomStatusExpired(state, status));
    const [, lookAgain] = useState(0);
    const end = status?.duration && status.expires_at ? Date.parse(status.expires_at) : 0;
    useEffect(() => {
        const rest = end - Date.now();
        if (rest <= 0 || rest > LONGEST_WAIT) {
            return undefined;
        }
        const timer = setTimeout(() => lookAgain(end), rest);
        return () => clearTimeout(timer);
    }, [end]);
    return isExpired ? undefined : status;
}
