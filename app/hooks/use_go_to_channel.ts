import {useEffect} from 'react';
import {scheduleExpiredNotification} from '@/actions/session/expiry_notification';
import {useText} from '@/i18n/use_text';
import {resetToChannel} from '@/navigation/helpers';
import {prepareScreen} from '@/navigation/registry';
import {useDispatch} from '@/store/react';

/**
 * Returns a function to call after a login. It replaces all screens by the channel screen, which this hook preloads,
 * and schedules the notification that the session has expired.
 */
export function useGoToChannel(): () => void {
    const dispatch = useDispatch();
    const text = useText();
    useEffect(() => {
        prepareScreen('Channel');
    }, []);
    return () => {
        dispatch(scheduleExpiredNotification(text));
        resetToChannel();
    };
}
