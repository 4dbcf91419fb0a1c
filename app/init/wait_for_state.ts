import type {GlobalState} from '@/store/state';
import type {AppStore} from '@/store/store';

/** Resolves once the condition holds for the state of the store. */
export const waitForState = ({getState, subscribe}: AppStore, condition: (state: GlobalState) => unknown) =>
    new Promise<void>(resolve => {
        const check = () => {
            if (condition(getState())) {
                unsubscribe();
                resolve();
            }
        };
        const unsubscribe = subscribe(check);
        check();
    });
