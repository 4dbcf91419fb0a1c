import {useEffect} from 'react';
import {scheduleExpiredNotification} from '@/actions/session/expiry_notification';
import {useText} from '@/i18n/use_text';
import {resetToChannel} from '@/navigation/helpers';
import {prepareScreen} from '@/navigation/registry';
import {useDispatch} from '@/store/react';

/**
 * Returns a function for the end of a login: it opens the channel screen, and schedules the notification for the end of
 * the session.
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
