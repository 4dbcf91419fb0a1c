import {reloadScreens} from '@/actions/loads';
import {getStateForReset} from '@/store/cleanup/clean_up_state';
import {initialState} from '@/store/initial_state';
import {onChangeForUser} from '@/store/on_change_for_user';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import type {AppStore, Thunk} from '@/store/store';

/**
 * Removes loaded data such as channels and posts from the store, and has it loaded again. Settings, drafts and unsent
 * posts stay. With `keepChannel`, the current channel stays open.
 */
export const purgeOfflineStore =
    ({keepChannel = false} = {}): Thunk<{data: true}> =>
    (dispatch, getState, {events}) => {
        dispatch({type: 'offline_store_purge', data: getStateForReset(initialState, getState(), keepChannel)});
        events.emit('RESTART_APP');
        dispatch(reloadScreens());
        return {data: true};
    };

/**
 * Calls the listener when collapsed reply threads are switched on or off for the signed-in user. Stored posts and
 * counts depend on that setting, so the app has to load them again. Returns a function that removes the listener.
 */
export const onCollapsedThreadsChanged = (store: Pick<AppStore, 'getState' | 'subscribe'>, listener: () => void) =>
    onChangeForUser(store, isCollapsedThreadsEnabled, listener);
