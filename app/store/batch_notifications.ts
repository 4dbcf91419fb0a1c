import type {Store} from 'redux';
import {signal} from '@/utils/emitter';
import {throttle} from '@/utils/throttle';
import {type Action, type BatchedAction, isBatch} from './actions';
import type {GlobalState} from './state';

type BareStore = Store<GlobalState, Action | BatchedAction>;

/** Users don't notice this delay in what others do. */
const INTERVAL_MS = 100;

/**
 * Wraps a store so that it notifies its subscribers less often. Batches with `canWait`, which come from the server, are
 * reported at most every 100 ms: a burst of a hundred events leads to a few renders. All other actions are reported
 * immediately.
 */
export function batchNotifications(store: BareStore): BareStore {
    const changes = signal();
    let notifiedState = store.getState();
    let canWait = false;

    function notify() {
        if (notifiedState !== store.getState()) {
            notifiedState = store.getState();
            changes.notify();
        }
    }
    const notifySoon = throttle(notify, INTERVAL_MS);

    store.subscribe(() => (canWait ? notifySoon() : notify()));
    return {
        ...store,
        dispatch(action) {
            canWait = isBatch(action) && action.meta.canWait === true;
            return store.dispatch(action);
        },
        subscribe: changes.listen,
    };
}
