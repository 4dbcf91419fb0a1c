import {onAppStateChange} from '@platform/app_state';
import {useEffectEvent, useRef, useState} from 'react';
import {saveNotifyProps} from '@/actions/users/notify_props';
import type {UserNotifyProps} from '@/model/users/types';
import {useAppearance} from '@/navigation/screen_context';
import {useStore} from '@/store/react';
import {getCurrentUserId} from '@/store/selectors/current';

/**
 * Saves the settings that `getSettings` returns when the screen disappears or the user leaves the app, except after a
 * sign-out. Then it calls `forgetChoices`: a screen that is still open has to show the stored settings, which another
 * device may change.
 */
export function useSaveOnLeave(getSettings: () => UserNotifyProps | undefined, forgetChoices: () => void): void {
    const {dispatch, getState} = useStore();
    const [userId] = useState(() => getCurrentUserId(getState()));
    const stopWatchingApp = useRef<() => void>(undefined);
    const save = useEffectEvent(() => {
        const settings = userId === getCurrentUserId(getState()) && getSettings();
        if (settings) {
            dispatch(saveNotifyProps(settings));
            forgetChoices();
        }
    });
    useAppearance({
        onAppear() {
            stopWatchingApp.current = onAppStateChange(state => state === 'background' && save());
        },
        onDisappear() {
            stopWatchingApp.current?.();
            save();
        },
    });
}
