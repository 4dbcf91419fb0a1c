import type {Store} from 'redux';
import {gather} from '@/utils/gather';
import {type Action, type BatchedAction, isBatch} from './actions';
import type {GlobalState} from './state';

type BareStore = Store<GlobalState, Action | BatchedAction>;

/**
 * Subscribers hear at once of what the user does. What arrives by itself, they hear of together with what follows it
 * closely, so that a hundred events are two updates for them, and two pictures.
 */
export function gatherNews(store: BareStore): BareStore {
    const listeners = new Map<object, () => void>();
    let told = store.getState();
    let canWait = false;

    function tell() {
        if (told !== store.getState()) {
            told = store.getState();
            for (const listener of [...listeners.values()]) {
                listener();
            }
        }
    }
    const tellTogether = gather(tell);

    store.subscribe(() => {
        if (told !== store.getState()) {
            (canWait ? tellTogether : tell)();
        }
    });
    return {
        ...store,
        dispatch(action) {
            canWait = isBatch(action) && action.meta.canWait === true;
            return store.dispatch(action);
        },
        subscribe(listener) {
            const subscription = {};
            listeners.set(subscription, listener);
            return () => {
                listeners.delete(subscription);
            };
        },
    };
}
