import type {ActionOf} from '@/store/actions';
import {getStateForReset} from '@/store/cleanup';
import {initialState} from '@/store/initial_state';
import {getCurrentUserId} from '@/store/selectors/current';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import type {AppStore, Thunk} from '@/store/store';

/** Keeps no more than who is signed in, and lets the app begin anew in place. */
export const purgeOfflineStore =
    (): Thunk<{data: true}> =>
    (dispatch, getState, {events}) => {
        dispatch({type: 'offline_store_purge', data: getStateForReset(initialState, getState())});
        events.emit('RESTART_APP');
        return {data: true};
    };

/**
 * Most of what is stored follows whether replies are read in threads of their own. When that changes for a user, by the
 * user's choice or the server's, the app has to begin anew.
 */
export function onCollapsedThreadsChanged(store: Pick<AppStore, 'getState' | 'subscribe'>, listener: () => void) {
    const read = () => {
        const state = store.getState();
        return {userId: getCurrentUserId(state), isOn: isCollapsedThreadsEnabled(state)};
    };
    let last = read();
    return store.subscribe(() => {
        const before = last;
        last = read();
        if (last.userId && last.userId === before.userId && last.isOn !== before.isOn) {
            listener();
        }
    });
}

export const setDeepLinkURL = (url: string): ActionOf<'SET_DEEP_LINK_URL'> => ({type: 'SET_DEEP_LINK_URL', url});
