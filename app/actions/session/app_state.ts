import type {ActionOf} from '@/store/actions';
import type {Thunk} from '@/store/store';

/* State of the app as a whole. */

/** Stores whether the app is in the foreground. */
export const setAppState = (isActive: boolean): ActionOf<'RECEIVED_APP_STATE'> => ({
    type: 'RECEIVED_APP_STATE',
    data: isActive,
});

/**
 * Dispatches a copy of the state, from which a middleware removes old posts and threads. No slice takes the copy over:
 * the store itself is cleaned up at the next start.
 */
export const startDataCleanup = (): Thunk => (dispatch, getState) => {
    dispatch({type: 'DATA_CLEANUP', payload: getState()});
};

/** Stores a link until the main screen can open it. */
export const setDeepLinkURL = (url: string): ActionOf<'SET_DEEP_LINK_URL'> => ({type: 'SET_DEEP_LINK_URL', url});
