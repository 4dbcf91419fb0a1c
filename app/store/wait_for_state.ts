import type {GlobalState} from './state';
import type {AppStore} from './store';

type ReadableStore = Pick<AppStore, 'getState' | 'subscribe'>;
type Condition = (state: GlobalState) => unknown;

/** Calls the callback once, as soon as the condition holds for the state of the store. */
export function onceState({getState, subscribe}: ReadableStore, condition: Condition, callback: () => void): void {
    if (condition(getState())) {
        callback();
        return;
    }
    const unsubscribe = subscribe(() => {
        if (condition(getState())) {
            unsubscribe();
            callback();
        }
    });
}

/** Like `onceState`, with a promise in place of the callback. */
export const waitForState = (store: ReadableStore, condition: Condition): Promise<void> =>
    new Promise(resolve => onceState(store, condition, resolve));
