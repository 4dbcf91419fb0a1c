import {useEffect} from 'react';
import {useDispatch} from 'react-redux';
import {scheduleExpiredNotification} from '@/actions/session/session_expiry';
import {useText} from '@/i18n/use_text';
import {resetToChannel} from '@/navigation/helpers';
import {prepareScreen} from '@/navigation/registry';
import type {AppDispatch} from '@/store/store';

/** How every way of signing in ends. */
export function useGoToChannel(): () => void {
    const dispatch = useDispatch<AppDispatch>();
    const text = useText();
    useEffect(() => {
        prepareScreen('Channel');
    }, []);
    return () => {
        dispatch(scheduleExpiredNotification(text));
        resetToChannel();
    };
}
