import {onAppStateChange} from '@platform/app_state';
import {useEffect, useReducer, useState} from 'react';
import {statusEmoji} from '@/actions/emojis/custom_emojis';
import type {UserCustomStatus} from '@/model/users/types';
import {useSelector} from '@/store/react';
import {isCustomStatusEnabled, isCustomStatusExpired, makeGetCustomStatus} from '@/store/selectors/users/custom_status';
import {useBackgroundLoad} from './use_load';

/** The maximum delay of `setTimeout`. Browsers run longer timers immediately. */
const MAX_TIMEOUT_MS = 2 ** 31 - 1;

/**
 * Returns the custom status of a user, by default the signed-in one, and loads its emoji. Undefined once it has expired,
 * or if the server has disabled custom statuses.
 */
export function useCustomStatus(userId?: string): UserCustomStatus | undefined {
    const [getCustomStatus] = useState(makeGetCustomStatus);
    const status = useSelector(state => (isCustomStatusEnabled(state) ? getCustomStatus(state, userId) : undefined));
    const [checkCount, checkAgain] = useReducer((count: number) => count + 1, 0);
    const isExpired = useSelector(state => isCustomStatusExpired(state, status));
    const end = !isExpired && status?.duration && status.expires_at ? Date.parse(status.expires_at) : 0;
    // biome-ignore lint/correctness/useExhaustiveDependencies: a timer may end too early.
    useEffect(() => {
        if (!end) {
            return undefined;
        }
        const timer = setTimeout(checkAgain, Math.min(end - Date.now(), MAX_TIMEOUT_MS));
        // Timers stop while a phone sleeps, so the time is checked again when the app becomes active.
        const stopListening = onAppStateChange(checkAgain);
        return () => {
            clearTimeout(timer);
            stopListening();
        };
    }, [end, checkCount]);
    useBackgroundLoad(!isExpired && status?.emoji ? statusEmoji(status.emoji) : undefined);
    return isExpired ? undefined : status;
}
