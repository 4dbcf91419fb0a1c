import type {AppStore, Persistor} from './store';

/** The store, for code outside the screen tree. Empty until `configureStore` has run. */
export const StoreHolder: {store?: AppStore; persistor?: Persistor} = {};

/** The same for code that runs only once the app has its store. */
export function getStore(): AppStore {
    if (!StoreHolder.store) {
        throw new Error('The store has not been built yet.');
    }
    return StoreHolder.store;
}
