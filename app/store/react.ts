/*
 * Binds the react-redux hooks to this app's state, dispatch and store types, so that callers need
 * no annotations; their behaviour stays unchanged.
 */
import {useDispatch as useReduxDispatch, useSelector as useReduxSelector, useStore as useReduxStore} from 'react-redux';
import type {GlobalState} from './state';
import type {AppDispatch, AppStore} from './store';

export {Provider as StoreProvider} from 'react-redux';

export const useSelector = useReduxSelector.withTypes<GlobalState>();
export const useDispatch = useReduxDispatch.withTypes<AppDispatch>();
export const useStore = useReduxStore.withTypes<AppStore>();
