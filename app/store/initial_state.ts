import {defaultState} from './reducers';
import type {GlobalState} from './state';

/** The state of a new installation. The locale is empty until the user's language is known. */
export const initialState: GlobalState = {
    ...defaultState,
    views: {...defaultState.views, i18n: {locale: ''}},
};
