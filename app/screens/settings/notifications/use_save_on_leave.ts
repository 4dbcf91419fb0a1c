import {useState} from 'react';
import {useAppearance} from '@/navigation/screen_context';
import {useStore} from '@/store/react';
import {getCurrentUserId} from '@/store/selectors/current';

/** Calls `save` each time the screen disappears, but not if that is because the user was signed out. */
export function useSaveOnLeave(save: () => void): void {
    const {getState} = useStore();
    const [userId] = useState(() => getCurrentUserId(getState()));
    useAppearance({
        onDisappear() {
            if (userId === getCurrentUserId(getState())) {
                save();
            }
        },
    });
}
