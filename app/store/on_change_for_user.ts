import {getCurrentUserId} from './selectors/current';
import type {GlobalState} from './state';
import type {AppStore} from './store';

/**
 * Calls the listener when a setting changes for the signed-in user, whether the user or the server has changed it.
 * Returns a function that removes the listener.
 */
export function onChangeForUser(
    store: Pick<AppStore, 'getState' | 'subscribe'>,
    getSetting: (state: GlobalState) => unknown,
    listener: () => void,
): () => void {
    const read = () => {
        const state = store.getState();
        return {userId: getCurrentUserId(state), setting: getSetting(state)};
    };
    let last = read();
    return store.subscribe(() => {
        const before = last;
        last = read();
        if (last.userId && last.userId === before.userId && last.setting !== before.setting) {
            listener();
        }
    });
}
