import {useEffect, useState} from 'react';
import {useText} from '@/i18n/use_text';
import {useBackHandler} from '@/navigation/screen_context';
import {showToast} from '@/navigation/toast';

const PATIENCE = 2000;

/** Back leaves the app when it is pressed twice, so that nobody leaves by going back once too often. */
export function useLeaving(): void {
    const text = useText();
    const [isLeaving, setLeaving] = useState(false);
    useBackHandler(() => {
        showToast(text('mobile.android.back_handler_exit'));
        setLeaving(true);
    }, !isLeaving);
    useEffect(() => {
        const timer = isLeaving ? setTimeout(() => setLeaving(false), PATIENCE) : undefined;
        return () => clearTimeout(timer);
    }, [isLeaving]);
}
