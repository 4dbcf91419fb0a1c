import {type ReactNode, useLayoutEffect, useState} from 'react';
import {StoreProvider, useStore} from '@/store/react';
import type {AppStore} from '@/store/store';
import {signal} from '@/utils/emitter';

/** Milliseconds between two looks at the store. What comes into sight then has little to make up for. */
const REST = 10_000;

/** The store as it was at the last look. */
function watch(store: AppStore) {
    const news = signal();
    let seen = store.getState();
    return {
        seenStore: {...store, getState: () => seen, subscribe: news.listen},
        look() {
            if (seen !== store.getState()) {
                seen = store.getState();
                news.tell();
            }
        },
    };
}

/** What is out of sight follows the store now and then, and is up to date in the first frame that shows it. */
export function SeenStore({inSight, children}: {inSight: boolean; children: ReactNode}) {
    const store = useStore();
    const [{seenStore, look}] = useState(() => watch(store));
    useLayoutEffect(() => {
        look();
        if (inSight) {
            return store.subscribe(look);
        }
        const timer = setInterval(look, REST);
        return () => clearInterval(timer);
    }, [store, look, inSight]);
    return <StoreProvider store={seenStore}>{children}</StoreProvider>;
}
