import type {AppStore, Persistor} from './store';

/** The store, for code outside of components. Empty until `configureStore` has run. */
export const StoreHolder: {store?: AppStore; persistor?: Persistor} = {};

/** Returns the store. Throws if it was not created yet. */
export function getStore(): AppStore {
    if (!StoreHolder.store) {
        throw new Error('The store has not been built yet.');
    }
    return StoreHolder.store;
}
