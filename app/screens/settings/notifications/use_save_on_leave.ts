import {onAppStateChange} from '@platform/app_state';
import {useEffectEvent, useRef, useState} from 'react';
import {keepNotifyProps, saveNotifyProps} from '@/actions/users/notify_props';
import type {UserNotifyProps} from '@/model/users/types';
import {useAppearance} from '@/navigation/screen_context';
import {useStore} from '@/store/react';
import {getCurrentUserId} from '@/store/selectors/current';

/**
 * Saves the settings that `getSettings` returns each time the screen disappears, but not if that is because the user was
 * signed out. If the browser closes the hidden page before that, they are saved at the next start.
 */
export function useSaveOnLeave(getSettings: () => UserNotifyProps | undefined): void {
    const {dispatch, getState} = useStore();
    const [userId] = useState(() => getCurrentUserId(getState()));
    const stopWatchingApp = useRef<() => void>(undefined);
    const keep = useEffectEvent(() => dispatch(keepNotifyProps(getSettings())));
    useAppearance({
        onAppear() {
            stopWatchingApp.current = onAppStateChange(state => state === 'background' && keep());
        },
        onDisappear() {
            stopWatchingApp.current?.();
            const settings = userId === getCurrentUserId(getState()) && getSettings();
            if (settings) {
                dispatch(saveNotifyProps(settings));
            }
            dispatch(keepNotifyProps());
        },
    });
}
