import {onAppStateChange} from '@platform/app_state';
import {useEffect, useReducer, useState} from 'react';
import type {UserCustomStatus} from '@/model/users/types';
import {useSelector} from '@/store/react';
import {isCustomStatusEnabled, isCustomStatusExpired, makeGetCustomStatus} from '@/store/selectors/users/custom_status';

/** Browsers call back at once for longer waits. */
const LONGEST_WAIT = 2 ** 31 - 1;

/** The custom status of a user, or of the signed-in one, until the moment at which it ends. */
export function useCustomStatus(userId?: string): UserCustomStatus | undefined {
    const [getCustomStatus] = useState(makeGetCustomStatus);
    const status = useSelector(state => (isCustomStatusEnabled(state) ? getCustomStatus(state, userId) : undefined));
    const [looks, lookAgain] = useReducer((count: number) => count + 1, 0);
    const isExpired = useSelector(state => isCustomStatusExpired(state, status));
    const end = !isExpired && status?.duration && status.expires_at ? Date.parse(status.expires_at) : 0;
    // biome-ignore lint/correctness/useExhaustiveDependencies: a timer may end too early.
    useEffect(() => {
        if (!end) {
            return undefined;
        }
        const timer = setTimeout(lookAgain, Math.min(end - Date.now(), LONGEST_WAIT));
        // While a phone sleeps, its timers stand still.
        const stopListening = onAppStateChange(lookAgain);
        return () => {
            clearTimeout(timer);
            stopListening();
        };
    }, [end, looks]);
    return isExpired ? undefined : status;
}
