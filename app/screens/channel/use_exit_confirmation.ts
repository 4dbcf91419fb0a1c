import {useEffect, useState} from 'react';
import {useText} from '@/i18n/use_text';
import {useBackHandler} from '@/navigation/screen_context';
import {showToast} from '@/navigation/toast';

const SECOND_PRESS_MS = 2000;

/** Lets Back leave the app only after a second press, to prevent leaving by accident. */
export function useExitConfirmation(): void {
    const text = useText();
    const [isWarned, setWarned] = useState(false);
    const warn = () => {
        showToast(text('mobile.android.back_handler_exit'));
        setWarned(true);
    };
    useBackHandler(warn, !isWarned, {isFallback: true});
    useEffect(() => {
        const timer = isWarned ? setTimeout(() => setWarned(false), SECOND_PRESS_MS) : undefined;
        return () => clearTimeout(timer);
    }, [isWarned]);
}
