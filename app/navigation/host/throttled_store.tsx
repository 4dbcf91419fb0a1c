import {type ReactNode, useLayoutEffect, useState} from 'react';
import {StoreProvider, useStore} from '@/store/react';
import type {AppStore} from '@/store/store';
import {signal} from '@/utils/emitter';

/** Frequent enough that little has to be rendered when the content becomes visible. */
const UPDATE_INTERVAL_MS = 10_000;

/** Wraps a store so that its readers see a new state only after `update`. */
function throttle(store: AppStore) {
    const changed = signal();
    let state = store.getState();
    return {
        throttledStore: {...store, getState: () => state, subscribe: changed.listen},
        update() {
            if (state !== store.getState()) {
                state = store.getState();
                changed.tell();
            }
        },
    };
}

/** Updates hidden content only now and then. When it becomes visible, it is up to date in the first frame. */
export function ThrottledStore({isVisible, children}: {isVisible: boolean; children: ReactNode}) {
    const store = useStore();
    const [{throttledStore, update}] = useState(() => throttle(store));
    useLayoutEffect(() => {
        update();
        if (isVisible) {
            return store.subscribe(update);
        }
        const timer = setInterval(update, UPDATE_INTERVAL_MS);
        return () => clearInterval(timer);
    }, [store, update, isVisible]);
    return <StoreProvider store={throttledStore}>{children}</StoreProvider>;
}
