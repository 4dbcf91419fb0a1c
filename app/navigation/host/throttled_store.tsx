import {afterFrame} from '@platform/frames';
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
                changed.notify();
            }
        },
    };
}

/** Calls a function after each change of the store, once the next frame is out. */
function subscribeAfterFrame(store: AppStore, update: () => void): () => void {
    let cancel: (() => void) | undefined;
    const unsubscribe = store.subscribe(() => {
        cancel ??= afterFrame(() => {
            cancel = undefined;
            update();
        });
    });
    return () => {
        unsubscribe();
        cancel?.();
    };
}

interface Props {
    isVisible: boolean;
    /** Whether the content is beside other content, which is updated first. */
    isDocked: boolean;
    children: ReactNode;
}

/**
 * Delays store updates of a side menu's content: by ten seconds at most while it is hidden, and by one frame if it is
 * docked. When it becomes visible, it is up to date in the first frame.
 */
export function ThrottledStore({isVisible, isDocked, children}: Props) {
    const store = useStore();
    const [{throttledStore, update}] = useState(() => throttle(store));
    useLayoutEffect(() => {
        update();
        if (isVisible) {
            return store.subscribe(update);
        }
        if (isDocked) {
            return subscribeAfterFrame(store, update);
        }
        const timer = setInterval(update, UPDATE_INTERVAL_MS);
        return () => clearInterval(timer);
    }, [store, update, isVisible, isDocked]);
    return <StoreProvider store={throttledStore}>{children}</StoreProvider>;
}
