import {muteMyself, unmuteMyself} from '@/calls/mute_myself';
import {useDispatch, useSelector} from '@/store/react';

/** The state of the user's own microphone, and a function that toggles it. */
export function useOwnVoice() {
    const dispatch = useDispatch();
    const isUnmuted = useSelector(state => state.entities.calls.isUnmuted);
    return {isUnmuted, toggle: () => dispatch(isUnmuted ? muteMyself() : unmuteMyself())};
}
